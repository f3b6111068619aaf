/*
 * Runs a chapter change as a script: the chapter screen opens, the world loads once ui_is_open is
 * set, the player is made, and the screen closes one tick later. OpenUI's callback sets that flag,
 * so nothing loads before the screen has reported that it is open.
 */
#include "world/scene/loading_task_world_new_chapter.h"

#include "common/g.h"
#include "world/characters/character_state_manager.h"
#include "world/cutscenes/cutscene_player.h"
#include "world/scene/world_scene.h"

namespace game {

ScriptNodeWrapper LoadingTaskWorldNewChapter::ToScript() {
  using namespace SysScript;
  // Each step's lambda holds this shared pointer, so the task lives as long as a step may still
  // call it.
  const auto self = shared_from_this();
  return Script::Seq(MakeNode<DelegateExecOnce>([self] { self->OpenUI(); }),
                     MakeNode<DelegateWaitUntil>([self] { return self->ui_is_open; }),
                     MakeNode<AwaitAsyncTask>([self] { return self->w.LoadWorld(); }),
                     MakeNode<DelegateExecOnce>([self] { self->OnPlayerReady(); }), MakeNode<WaitForTicks>(1),
                     MakeNode<DelegateExecOnce>(WorldSceneContext::chapter_screen.close));
}

void LoadingTaskWorldNewChapter::OpenUI() {
  WorldSceneContext::chapter_screen.show([self = shared_from_this()] { self->ui_is_open = true; },
                                         request.on_ui_dismiss);
}

void LoadingTaskWorldNewChapter::ClearStage(WorldSceneContext& context) {
  G::self->character_states->ClearCharacterStates(*G::self->conf);
  context.HideCharacters(*context.world->scene_proto, false);
}

void LoadingTaskWorldNewChapter::OnPlayerReady() const {
  ClearStage(w);
  w.CreatePlayer();
  w.cutscene_player->Tick(false);
  if (request.do_in_background_after_loading) request.do_in_background_after_loading();
  // on_ui_dismiss is not called here, because OpenUI has handed it to the chapter screen.
  if (request.on_loading_complete) request.on_loading_complete();
}

}  // namespace game

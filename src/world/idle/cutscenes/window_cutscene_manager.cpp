#include "world/idle/cutscenes/window_cutscene_manager.h"

#include <utility>

#include "common/g.h"
#include "engine/scene/scene.h"
#include "world/cutscenes/cutscene_loader.h"
#include "world/cutscenes/cutscene_player.h"
#include "world/scene/world_scene_context.h"

namespace game {

void WindowCutsceneManager::Play(SceneObject& its_target, const CutsceneProtoScene& cutscene,
                                 std::function<void()> on_end) {
  if (its_target.IsGone()) return;
  Stop();
  target = &its_target;
  on_complete = std::move(on_end);
  has_ended = false;
  player = CutsceneLoader::CreatePlayer(*G::self->location_context->world, cutscene,
                                        {.on_end = [this] { has_ended = true; }});
}

void WindowCutsceneManager::Tick() {
  if (!player) return;
  if (!target) return Stop();
  player->Update(Scenes::Get().clock.delta);
  if (!has_ended) return;
  const auto done = std::exchange(on_complete, nullptr);
  Stop();  // first, so that who hears of the end can play the next
  if (done) done();
}

void WindowCutsceneManager::Stop() {
  on_complete = nullptr;
  if (const auto stopped = std::exchange(player, nullptr)) {
    stopped->HideDialogForce();
    stopped->Close(false);
  }
}

}  // namespace game

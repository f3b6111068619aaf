/*
 * Carries out the steps that a running story is made of. Run keeps the callback and calls Setup;
 * after that, Update watches for the end of the step and Complete reports it. A cutscene passes
 * through more stages: its scene loads, the UI is dismissed, the player is updated until its end,
 * the changes are stored, and a later Update completes the point.
 */
#include "world/story/story_points.h"

#include "common/g.h"
#include "engine/scene/scene.h"
#include "records/world/cutscenes.h"
#include "save/configs.h"
#include "ui/dialogs/ui_yes_no_dialog.h"
#include "ui/ui.h"
#include "world/characters/character_state_manager.h"
#include "world/cutscenes/cutscene_decor_manager.h"
#include "world/cutscenes/cutscene_player.h"
#include "world/hud/ui_idle_hud.h"
#include "world/idle/cutscenes/idle_cutscene_manager.h"
#include "world/idle/game_mode_idle.h"
#include "world/locations/location_object_manager.h"
#include "world/quests/quest_system.h"
#include "world/quests/windows/ui_quest_marker.h"
#include "world/quests/windows/ui_quest_new_task_label.h"
#include "world/quests/windows/ui_quest_reward.h"
#include "world/scene/world_scene.h"
#include "world/scene/world_scene_context.h"
#include "world/story/story.h"
#include "world/story/story_shared_context.h"

namespace game {

void StoryPointBase::Run(OnStoryPointComplete callback) {
  // The callback is stored first because Setup may already complete, as it does for a chapter
  // without pending rewards.
  on_complete = std::move(callback);
  Setup();
}

void StoryPointBase::Complete() {
  if (const OnStoryPointComplete callback = on_complete) callback();  // a copy: it may give this point another
}

void StoryPointIdle::Setup() {
  ctx.meta_game->Enter(&ctx.GetCurrentNodeConf(), EnumSceneTransitionMode::Seamless, true);
}

void StoryPointIdle::Cleanup() {
  ctx.meta_game->Leave();
}

void StoryPointPlayCutscene::Setup() {
  ctx.meta_game->SetupForCutscene(spec.scene_id);
  UI::Close<UIIdleHud>({.state_mask = UI::Open});
  const auto shown = ctx.location_context->cutscene_player;
  const bool was_played = shown && (shown->is_ended || shown->is_closed);
  // Update does nothing until both callbacks below have run: one brings the player, the other sets
  // playback. The members are cleared before the switch, so that this can't undo what a callback
  // has set.
  cutscene_player = nullptr;
  playback = ready_to_complete = false;
  ctx.location_context->SwitchToScene({.cutscene_id = spec.scene_id,
                                       .do_in_background_after_loading = [this] { SetupPlayback(); },
                                       .on_ui_dismiss = [this] { StartPlayback(); },
                                       .transition = spec.transition,
                                       .force = was_played});  // the same scene may be due again
}

void StoryPointPlayCutscene::SetupPlayback() {
  cutscene_player = ctx.location_context->cutscene_player;
  cutscene_player->SetEndHandler([this] { OnCutsceneEnd(); });
  ctx.location_context->world->CharactersShow(true);
}

// The scene waits while the player is asked whether to leave the game.
void StoryPointPlayCutscene::Update() {
  if (!cutscene_player || !playback || UI::Exists<UIYesNoDialog>()) return;
  if (ready_to_complete)
    DoComplete();
  else
    cutscene_player->Update(Scenes::Get().clock.delta);
}

void StoryPointPlayCutscene::OnCutsceneEnd() {
  if (ready_to_complete) return;  // a skip ends it, too, and the same frame's update says so again
  // The states are stored before the characters are set up from them. Completing is left to a
  // later Update, since this handler may be running inside the player's own Update.
  SaveWhatItLeftBehind();
  ctx.location_context->world->SetupCharacterFromStates(*G::self->character_states, false);
  AnnounceQuests();
  ctx.meta_game->idle_cutscenes->Refresh();
  CompleteOnNextTick();
}

void StoryPointPlayCutscene::SaveWhatItLeftBehind() {
  G& g = *G::self;
  cutscene_player->SaveLocationChanges(
      [&](LocationObject& object) { g.location_objects->SaveLocationObjectState(object); });
  cutscene_player->SaveCharacterStates([&](Character& character, const auto& scene, const auto& timeline) {
    g.character_states->SaveCharacterState(character, scene, timeline);
  });
  cutscene_player->SaveDecorStates([&](CutsceneDecor& decor, const auto& scene, const auto& timeline) {
    g.cutscene_decor_states->SaveCutsceneDecor(decor, scene, timeline);
  });
}

void StoryPointPlayCutscene::AnnounceQuests() const {
  const float progress = G::self->main_story->GetCurrentQuestPack()->rewards->GetCurrentProgress();
  // Markers are given a new focus only midway through a chapter: at a progress of 0.5 they are,
  // while at 0 or 1 the former focus stays.
  if (progress > 0 && progress < 1) {
    UIQuestMarker::focus_quest_ids = spec.mentioned_quest_ids;
    UIQuestMarker::need_camera_flight = true;
  }
  const auto* scene = ctx.configs.Find<CutsceneProtoScene>(spec.scene_id);
  const bool is_quiet = scene && !scene->show_quest_new_task_label_after_end;
  if (ctx.GetCurrentNodeConf().force_tutorial_id != 0 || is_quiet) return;
  // Another way may have led to a quest before, or an update has removed it.
  std::vector<std::uint32_t> new_quests = spec.mentioned_quest_ids;
  // Of quests 1, 2 and 3, where 1 is gone, 2 is active but seen, and 3 is active and unseen, only
  // 3 is left to show.
  std::erase_if(new_quests, [this](std::uint32_t id) {
    const Quest* quest = ctx.quests.GetById(id);
    return !quest || !quest->IsActive() || quest->seen;
  });
  UIQuestNewTaskLabel::ShowOnce(std::move(new_quests), ctx.configs);
}

void StoryPointPlayCutscene::DoComplete() {
  // This copy keeps the old player alive through Complete, which may set this point up again and
  // so clear or replace the member.
  const std::shared_ptr<CutscenePlayer> played = cutscene_player;
  Complete();
  // When the next event is a cutscene, this point has been set up for it by now, and the player it holds is that one's.
  if (ready_to_complete) cutscene_player = nullptr;
  // The two are equal only if the new setup was given the same player, which then has to stay
  // open.
  if (played != cutscene_player) played->Close(false);
}

void StoryPointPlayCutscene::Cleanup() {
  // The handler captures this point, so the player must not keep it once the point is out of use.
  if (cutscene_player) cutscene_player->SetEndHandler(nullptr);
}

void StoryPointGrantChapterReward::Setup() {
  // chapter_proto_id has to be set before Run, to a chapter whose pack the quests know.
  pack = ctx.quests.GetPackById(chapter_proto_id);
  pack->is_paying_out = true;
  ctx.meta_game->Enter(&ctx.GetCurrentNodeConf(), EnumSceneTransitionMode::Seamless, false);
  if (pack->rewards->HasPendingRewards())
    ctx.meta_game->ShowQuestReward(*pack);
  else
    Complete();
}

void StoryPointGrantChapterReward::Update() {
  // With no rewards pending, their window may still be under way, and the story waits for that
  // too.
  if (!pack->rewards->HasPendingRewards() && !UIQuestReward::IsUnderWay()) Complete();
}

void StoryPointGrantChapterReward::Cleanup() {
  ctx.meta_game->Leave();
}

}  // namespace game

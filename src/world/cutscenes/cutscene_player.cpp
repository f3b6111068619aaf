/*
 * Runs a cutscene's clock and applies its tracks to the world at the current time. Update goes
 * through Advance, which cuts the elapsed time at frame borders and calls Tick for each piece;
 * Tick updates the objects' timelines first, then dialogs, sound and video, then the camera. Each
 * track keeps an index where its next scan begins and nodes carry a play mark, so a rewind resets
 * both before it runs Advance again from 0. End instead moves the clock and the indices to the end
 * and applies the last nodes in one go.
 */
#include "world/cutscenes/cutscene_player.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "assets/assets.h"
#include "common/g.h"
#include "common/game_loop.h"
#include "engine/drawing/camera.h"
#include "engine/motion/animator.h"
#include "ui/sound/sound.h"
#include "world/characters/animation_player.h"
#include "world/characters/character.h"
#include "world/characters/dialogs/dialog.h"
#include "world/characters/dialogs/dialog_animations.h"
#include "world/cutscenes/cutscene_decor.h"
#include "world/cutscenes/cutscene_loader.h"
#include "world/cutscenes/cutscene_target_state.h"
#include "world/cutscenes/player/bubble.h"
#include "world/cutscenes/windows/location_background_image.h"
#include "world/locations/location_object.h"

namespace game {
namespace {

// Goes on from the node at which the last scan asked to be resumed.
template <class Node, class Update>
void ScanTrack(std::vector<Node>& nodes, std::size_t& last_index, Update update) {
  // The loop has its own counter, so moving last_index does not disturb the scan, and the last
  // node that asks for it wins. If nodes 3 and 5 return true, this scan still visits all the rest,
  // and the next one starts at 5.
  for (std::size_t i = last_index; i < nodes.size(); ++i)
    if (update(nodes[i])) last_index = i;
}

// An object that was shown or hidden for a while is as before, also when that while lasts as long as the cutscene.
void SettleObject(const CutsceneObjectTimeline& timeline) {
  auto* object = timeline.target ? timeline.target->Get<LocationObject>() : nullptr;
  if (!object || timeline.activate.empty()) return;
  const CutsceneTimelineActivate& last = timeline.activate.back();
  const bool stays = timeline.use_animator ? last.is_active : CutsceneScene::GetLastStateForActivate(last);
  // A negative post_state stands for none, and then the node's state remains: state 2 with
  // post_state -1 settles at 2, with post_state 0 at 0.
  object->SetState(last.post_state >= 0 ? last.post_state : last.state, stays);
}

}  // namespace

CutscenePlayer::CutscenePlayer(SceneObject& ui_root, Configs& configs, bool is_mini_cutscene)
    : ui_root(&ui_root),
      is_mini_cutscene(is_mini_cutscene),
      configs(configs),
      dialog(std::make_unique<Dialog>()),
      background_image(std::make_unique<LocationBackgroundImage>()) {}

CutscenePlayer::~CutscenePlayer() = default;

void CutscenePlayer::Init(std::function<void()> end_handler, bool save_target_states) {
  scene.camera->Owner().SetActive(true);
  scene.focus->SetActive(true);
  ui_root.Show();
  InitUI();
  camera_size = std::make_unique<CameraSize>(*scene.camera);
  full_time = CalculateFullTime();
  // The snapshots have to be taken before Rewind, whose ticks already change the targets.
  if (save_target_states) SaveTimelineStates();
  LoadClipsToCharacters();
  Rewind(0);
  background_image->Init(scene, [this](const CutsceneCamera& node) { return IsTimeInPlayRange(node); });
  on_end = std::move(end_handler);
}

// The clock

void CutscenePlayer::Advance(double real_dt, double at_speed, bool frame_skip) {
  if (is_closed) return;
  const auto self = shared_from_this();  // its owner may drop it at the end
  // A jump asked for by a dialog is turned into elapsed time, so the frames in between are still
  // applied. At speed 1, with the clock at 4 s and the jump at 6 s, 2 s are added; a jump to an
  // earlier time adds nothing. The exchange makes it count once.
  real_dt += std::max(0.0, std::exchange(pending_current_time, 0) - current_time);
  double dt = real_dt * at_speed + accum_dt;
  // At speed 0 nothing is left to step through, so no Tick runs and the world stands still while a
  // window stops the clock.
  while (dt > 0) {
    const double step = GetStep(dt);
    current_time += step;
    CheckRepeatTime();
    Tick(frame_skip);
    dt -= step;
  }
  accum_dt = dt;
  is_ended = current_time >= full_time;
  if (!is_ended || frame_skip || IsRepeat()) return;
  // The handler is called through a copy because it may call Close, which clears on_end while the
  // handler is still running.
  if (const auto handler = on_end) handler();
  RemoveVFXs();
}

double CutscenePlayer::GetStep(double dt) const {
  const float frame = current_frame();
  // A step goes no further than the next whole frame. Two frames of time from frame 3.4 become
  // steps of 0.6, 1 and 0.4 frames, so frames 4 and 5 are both ticked on the way.
  return std::min(dt, (std::floor(frame + 1) - frame) * FRAME);
}

void CutscenePlayer::CheckRepeatTime() {
  // This runs between the step and its Tick, so the finish frame of the loop is not applied: with
  // a loop from 30 to 60, a clock that reaches 60 is ticked at 30.
  if (speed != 0 && IsRepeat() && current_frame() >= repeat_finish) current_frame(float(repeat_start));
}

void CutscenePlayer::Tick(bool frame_skip) {
  first_free_bubble_index = 0;
  for (CutsceneObjectTimeline& timeline : scene.timelines) UpdateTimeline(timeline, frame_skip);
  if (is_mini_cutscene) return;
  if (!frame_skip) {
    ScanTrack(scene.dialogs, scene.dialog_last_index, [this](const auto& node) { return UpdateDialog(node); });
    ScanTrack(scene.sfx, scene.sfx_last_index, [this](auto& node) { return UpdateSFX(node); });
    ScanTrack(scene.video, scene.video_last_index, [this](auto& node) { return UpdateVideo(node); });
  }
  // The camera is scanned also when frames are skipped, so that a rewind ends on the right shot.
  // The size is applied after the scan, since camera nodes may have changed it.
  ScanTrack(scene.cutscene_camera, scene.camera_last_index, [this](auto& node) { return UpdateCamera(node); });
  camera_size->UpdateCamera(scene.camera.Get());
  CheckCurrentDialog();
  if (!is_rewind) background_image->Tick();
}

void CutscenePlayer::SetPoint(CutscenePoint point) {
  transform_offset = scene.GetOffset(point);
  // Ticks at once, so the targets move to the new point without waiting for the next update.
  Tick(false);
}

// CalculateFullTime lets the cutscene end where the last frame of its longest node begins. Videos don't count.
double CutscenePlayer::CalculateFullTime() {
  float last_finish = 0;
  // The unused second parameter lets one lambda serve both ForeachTrack, which passes a further
  // argument, and the direct calls below.
  const auto include = [&](const auto& nodes, std::size_t = 0) {
    for (const CutsceneTimeNode& node : nodes) last_finish = std::max(last_finish, node.finish);
  };
  for (CutsceneObjectTimeline& timeline : scene.timelines) timeline.ForeachTrack(include);
  include(scene.dialogs);
  include(scene.sfx);
  include(scene.cutscene_camera);
  // A node no longer plays at its finish, so the clock stops one frame earlier, where the longest
  // node still does: a finish of 100 gives frame 99. The lower bound keeps a cutscene without
  // nodes at 0 instead of -1 frame.
  return std::max(0.0, (last_finish - 1) * FRAME);
}

bool CutscenePlayer::IsTimeInPlayRange(const CutsceneTimeNode& node) const {
  const float frame = current_frame();
  // The start belongs to the node and the finish does not, so neighbours don't overlap: at frame
  // 20, a node from 10 to 20 is over and one from 20 to 30 plays.
  return node.start <= frame && frame < node.finish;
}

float CutscenePlayer::Time01(const CutsceneTimeNode& node) const {
  // A node of 20 frames that starts at 10 gives 0.25 at frame 15. The result is not clamped: it is
  // negative before the start and above 1 after the finish. A node without length counts as done,
  // which also avoids a division by zero.
  return node.duration() > 0 ? float((current_time - node.start * FRAME) / node.duration_in_seconds()) : 1;
}

// Rewinding and ending

void CutscenePlayer::Rewind(double rewind_time, const std::function<void()>& before_first_tick) {
  // The callback may drop the last owner, and is_rewind is still written after it returns.
  const auto self = shared_from_this();
  is_rewind = true;
  RewindWithUpdate(rewind_time, before_first_tick);
  is_rewind = false;
}

void CutscenePlayer::RewindToEnd() {
  if (is_closed) return;
  Rewind(full_time);
  const auto has_music = [](const CutsceneSFX& node) { return !node.music.empty(); };
  // The rewind plays no sounds, so the music is started here. The search runs backwards, because
  // the last node that names music decides what is heard afterwards.
  const auto last = std::ranges::find_if(scene.sfx | std::views::reverse, has_music);
  if (last != scene.sfx.rend()) Sound::SwitchBackgroundMusic(last->music);
}

void CutscenePlayer::RewindWithUpdate(double rewind_time, const std::function<void()>& before_first_tick) {
  if (is_closed) return;
  ResetCharacterFocus();
  ResetCurrentDialog();
  current_cutscene_dialog = nullptr;
  dialog->Reset(nullptr);
  is_ended = false;
  accum_dt = current_time = pending_current_time = 0;  // the dialog's jump belongs to the time that is left behind
  ResetIsPlay();
  // The clock goes back to 0, and a scan does not see nodes that lie before its index.
  scene.ResetLastIndex();
  ResetCamera();
  if (before_first_tick) before_first_tick();
  Tick(true);  // no step applies frame 0
  // Speed 1 and not the player's own, because rewind_time is already measured on the cutscene's
  // clock.
  Advance(rewind_time, 1, true);
  if (!G::InGame() || G::self->game_loop->current_mode() != GameMode::Loading) Tick(false);
}

void CutscenePlayer::ResetIsPlay() {
  RemoveVFXs();  // without its mark, an effect that is still there would come a second time
  const auto reset = [](auto& nodes, std::size_t = 0) {
    for (CutsceneTimeNode& node : nodes) node.is_play = false;
  };
  for (CutsceneObjectTimeline& timeline : scene.timelines) timeline.ForeachTrack(reset);
  reset(scene.dialogs);
  reset(scene.sfx);
  reset(scene.cutscene_camera);
}

void CutscenePlayer::ResetCharacterFocus() const {
  for (const CutsceneObjectTimeline& timeline : scene.timelines)
    if (auto* character = timeline.target ? timeline.target->Get<Character>() : nullptr) character->ResetFocus();
}

void CutscenePlayer::End() {
  // Short of the end, the last nodes still have to be applied. At the end the ticks have done so,
  // and what remains is to show or hide the targets as their last activate nodes leave them, even
  // if such a node is still playing.
  if (current_time < full_time)
    TryRewindToEnd();
  else
    ForceActivateState();
  RemoveCustomization();
  RemoveVFXs();
}

void CutscenePlayer::TryRewindToEnd() {
  FinishCutsene();
  // An ordinary tick follows, in which the nodes' time ranges count again.
  Tick(false);
}

void CutscenePlayer::FinishCutsene() {
  current_time = full_time;
  ResetIsPlay();
  MoveLastIndexToEnd();
  FinishTick();
}

void CutscenePlayer::FinishTick() {
  // With all_time_is_play_time set, IsPlayTime accepts a node whatever the clock says, so the
  // nodes at the track indices are applied even if their range is over.
  is_rewind = all_time_is_play_time = true;
  Tick(false);
  ApplyCameraEffects();
  is_rewind = all_time_is_play_time = false;
}

void CutscenePlayer::MoveLastIndexToEnd() {
  // Dialogs and sounds go past their last node, so none of them is scanned, while the camera stays
  // on its last node to take that shot. With three nodes on each, the indices become 3, 3 and 2.
  scene.dialog_last_index = scene.dialogs.size();
  scene.sfx_last_index = scene.sfx.size();
  scene.camera_last_index = scene.cutscene_camera.empty() ? 0 : scene.cutscene_camera.size() - 1;
  for (CutsceneObjectTimeline& timeline : scene.timelines) timeline.MoveLastIndexToEnd();
}

void CutscenePlayer::ForceActivateState() const {
  for (const CutsceneObjectTimeline& timeline : scene.timelines)
    if (timeline.target && !timeline.activate.empty())
      timeline.target->SetActive(CutsceneScene::GetLastStateForActivate(timeline.activate.back()));
}

void CutscenePlayer::Close(bool with_unload) {
  Sound::StopAmbientMusic(2.5f);
  scene.geo_society_appearance.Rollback();
  on_end = nullptr;
  // From here on Advance, RewindToEnd and RewindWithUpdate return at once.
  is_closed = true;
  for (const Ref<Bubble>& bubble : std::exchange(bubbles, {})) {
    if (!bubble) continue;
    bubble->Hide();
    // Gives the bubble up for CutsceneLoader::GetBubble, which takes those without a living
    // player.
    bubble->user.reset();
  }
  for (const CutsceneObjectTimeline& timeline : scene.timelines) {
    if (!timeline.target || !timeline.animator_component) continue;
    timeline.animator_component->SetEnabled(true);
    if (timeline.animation_component) timeline.animation_component->Idle();
  }
  ResetCurrentDialog();
  VideoPlaybackStop();
  background_image->Remove();
  if (!is_mini_cutscene && dialog_root_ui) dialog_root_ui->GetOrAdd<DialogAnimations>().Cleanup();
  for (const auto& [character, avatar] : std::exchange(scene.dialog_avatars, {})) Assets::Release(avatar.Get());
  // Unloading comes last, because the steps above still reach into targets in the world that it
  // disposes of.
  if (with_unload) CutsceneLoader::Unload(*this);
}

// Changes that the cutscene has made

void CutscenePlayer::SaveDecorStates(const SaveMethod<CutsceneDecor>& save_method) const {
  for (const CutsceneObjectTimeline& timeline : scene.timelines)
    if (auto* decor = timeline.target ? timeline.target->Get<CutsceneDecor>() : nullptr)
      save_method(*decor, scene, timeline);
}

void CutscenePlayer::SaveCharacterStates(const SaveMethod<Character>& save_method) const {
  for (const CutsceneObjectTimeline& timeline : scene.timelines)
    if (auto* character = timeline.target ? timeline.target->Get<Character>() : nullptr)
      save_method(*character, scene, timeline);
}

void CutscenePlayer::SaveLocationChanges(const std::function<void(LocationObject&)>& save_method) const {
  const auto save = [&](const Ref<SceneObject>& target) {
    if (auto* object = target ? target->Get<LocationObject>() : nullptr) save_method(*object);
  };
  for (const CutsceneObjectTimeline& timeline : scene.timelines) {
    // Settled before it is handed over, so that the saved state is the lasting one and not one
    // that the last node shows for a while.
    SettleObject(timeline);
    save(timeline.target);
  }
  // Camera effects can have targets without a timeline. An object that has both is handed over
  // twice, so save_method has to bear repeats.
  for (const CutsceneCamera& node : scene.cutscene_camera)
    for (const CameraEffect& effect : node.camera_effects) save(effect.target);
}

void CutscenePlayer::SaveTimelineStates() const {
  for (const CutsceneObjectTimeline& timeline : scene.timelines) timeline.SaveState(true);
}

void CutscenePlayer::ResetTimelineStates(bool force) const {
  for (const CutsceneObjectTimeline& timeline : scene.timelines) timeline.ResetState(force);
}

void CutscenePlayer::RemoveSaveStatesFromDecor() const {
  // SaveDecorStates serves here as a walk over the decor among the targets; nothing is saved, and
  // the snapshot component is taken off each.
  SaveDecorStates([](CutsceneDecor& decor, const CutsceneScene&, const CutsceneObjectTimeline&) {
    if (auto* state = decor.Owner().Get<CutsceneTargetState>()) decor.Owner().Remove(*state);
  });
}

void CutscenePlayer::RemoveCutsceneDecor(const std::function<bool(const CutsceneDecor&)>& predicate) const {
  // The entries stay in scene.decor, so references that no longer lead to an object are passed
  // over.
  for (const Ref<CutsceneDecor>& decor : scene.decor)
    if (decor && predicate(*decor)) Assets::Destroy(&decor->Owner());
}

}  // namespace game

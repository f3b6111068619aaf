#include "world/idle/cutscenes/side_activity_cutscene_manager.h"

#include <algorithm>
#include <utility>

#include "common/g.h"
#include "core/log.h"
#include "core/text/format.h"
#include "engine/scene/scene.h"
#include "records/world/characters.h"
#include "records/world/cutscenes.h"
#include "records/world/idle_cutscenes.h"
#include "records/world/locations.h"
#include "save/configs.h"
#include "ui/loading/loading_tasks.h"
#include "ui/loading/ui_loading_blackout.h"
#include "ui/loading/ui_loading_fan.h"
#include "ui/ui.h"
#include "ui/windows/ui_idle_hud_base.h"
#include "world/camera/idle_camera_control.h"
#include "world/characters/character.h"
#include "world/characters/character_state_manager.h"
#include "world/cutscenes/cutscene_decor.h"
#include "world/cutscenes/cutscene_decor_manager.h"
#include "world/cutscenes/cutscene_loader.h"
#include "world/cutscenes/cutscene_player.h"
#include "world/cutscenes/cutscene_target_state.h"
#include "world/cutscenes/lasting_props.h"
#include "world/idle/cutscenes/idle_cutscene_manager.h"
#include "world/idle/game_mode_idle.h"
#include "world/locations/location.h"
#include "world/locations/location_object.h"
#include "world/locations/location_object_manager.h"
#include "world/markers.h"
#include "world/quests/windows/ui_quest_marker.h"
#include "world/scene/world_scene.h"
#include "world/scene/world_scene_context.h"

namespace game {
namespace {

using SideMode = SideActivityCutsceneManager::Mode;

constexpr int FRAMES_AFTER_WAITING = 4;

const char* NameOfSideMode(SideMode mode) {
  static constexpr const char* NAMES[] = {"None", "Event", "Season", "Preview"};
  return NAMES[std::size_t(mode)];
}

WorldSceneContext& WorldContext() {
  return GameModeIdle::world_env();
}

const CutsceneProtoScene& SceneRecord(std::uint32_t id) {
  return G::self->conf->Get<CutsceneProtoScene>(id);
}

}  // namespace

void SideActivityCutsceneManager::Play(std::uint32_t spec_id, Mode mode, Action on_complete) {
  if (!Refuses("Cutscene", spec_id, mode)) Begin(spec_id, mode, std::move(on_complete));
}

void SideActivityCutsceneManager::WaitAndPlay(std::function<bool()> condition, std::uint32_t spec_id, Mode mode,
                                              Action on_complete) {
  owner.HoldSpecialOffers(true);
  if (Refuses("WaitAndPlay Cutscene", spec_id, mode)) return;
  work = owner.StartRoutine(WaitThenBegin(std::move(condition), spec_id, mode, std::move(on_complete)));
}

bool SideActivityCutsceneManager::Refuses(std::string_view request, std::uint32_t spec_id, Mode mode) const {
  if (!IsAlreadyInAnotherCutscene()) return false;
  const std::uint32_t current = playback.empty() ? 0 : CurrentClip().scene_id;
  Log::Error(std::string(request) +
             Format(" {0} ({1}) ignored because another cutscene {2} ({3}) is in progress",
                    {spec_id, NameOfSideMode(mode), current, NameOfSideMode(playback_current_mode)}));
  return true;
}

Task<void> SideActivityCutsceneManager::WaitThenBegin(std::function<bool()> condition, std::uint32_t spec_id, Mode mode,
                                                      Action on_complete) {
  is_waiting = true;
  while (!condition()) co_await NextFrame{};
  for (int i = 0; i < FRAMES_AFTER_WAITING; ++i) co_await NextFrame{};
  is_waiting = false;
  Begin(spec_id, mode, std::move(on_complete));
}

// Begin lets the feature go on as if the cutscene had been played when there is nothing to play.
void SideActivityCutsceneManager::Begin(std::uint32_t spec_id, Mode mode, Action on_complete) {
  ResetPlayback(mode, on_complete);
  FillScenes(spec_id);
  if (!playback.empty()) return LoadNextScene();
  Log::Error(Format("Cutscene {0} ({1}) has no scenes to play", {spec_id, NameOfSideMode(mode)}));
  ResetPlayback(Mode::None, nullptr);
  owner.HoldSpecialOffers(false);
  on_complete ? on_complete() : owner.OpenHudAfterDelay();
}

void SideActivityCutsceneManager::ResetPlayback(Mode mode, Action on_complete) {
  playback.clear();
  playback_complete_handler = std::move(on_complete);
  playback_current_index = -1;
  playback_current_mode = mode;
}

void SideActivityCutsceneManager::FillScenes(std::uint32_t spec_id) {
  const ConfBase* const spec = G::self->conf->Find<ConfBase>(spec_id);
  if (dynamic_cast<const CutsceneProtoScene*>(spec)) return AddScene(spec_id);
  if (const auto* compound = dynamic_cast<const ConfCompoundCutscene*>(spec))
    for (const std::uint32_t scene_id : compound->sequence) AddScene(scene_id);
}

void SideActivityCutsceneManager::AddScene(std::uint32_t scene_id) {
  if (G::self->conf->Find<CutsceneProtoScene>(scene_id) && WorldContext().HasLocations())
    playback.push_back({scene_id, WorldContext().current_location()->proto, nullptr});
}

void SideActivityCutsceneManager::LoadNextScene() {
  Clip& clip = playback.at(std::size_t(++playback_current_index));
  if (const Location* location = WorldContext().current_location()) clip.source_location = location->proto;
  is_loading = true;
  owner.HoldSpecialOffers(true);
  owner.LocationSwitchCloseHUD();
  UIMarkersUtil::Remove();
  WorldContext().SetCutsceneId(clip.scene_id);

  const bool stays_here = clip.target_location == clip.source_location;
  G::self->loader->Submit(std::make_shared<LoadingTaskWithUIAsync>(
      stays_here ? WindowClass::Of<UILoadingBlackout>() : WindowClass::Of<UILoadingFan>(),
      [this] { work = owner.StartRoutine(StartLoadingScene()); }, [this] { return is_loading; },
      [this] { PlayLoadedScene(); }));
}

Task<void> SideActivityCutsceneManager::StartLoadingScene() {
  UI::Close<UIIdleHudBase>({.immediately = true});
  if (const auto before = std::exchange(cutscene_player, nullptr)) DisposePlayer(*before);
  WorldContext().HideCharacters(SceneRecord(CurrentClip().scene_id), true);
  co_await WorldContext().LoadWorld(false).ToItsEnd();
  if (KeepsCamera()) owner.camera_control->SavePosition();
  is_loading = false;
}

void SideActivityCutsceneManager::PlayLoadedScene() {
  const Clip& clip = CurrentClip();
  WorldScene& world = *WorldContext().world;
  is_playing = true;
  cutscene_player = CutsceneLoader::Make(
      world, clip.scene_id, [this] { OnCutsceneEnd(); }, true);
  if (const CutscenePoint point = cutscene_player->scene.preview_point; point != CutscenePoint::NONE)
    cutscene_player->SetPoint(PointFor(point));
  if (WorldContext().HasLocations() && clip.target_location != clip.source_location) {
    owner.LocationSetupVisuals();
    SetupDecorOfOtherLocation();
  }
  WorldContext().HideCharacters(SceneRecord(clip.scene_id), true);
  owner.camera_control->FocusCameraNow(*world.focus);
  owner.ReplacementMonitorEnable(false);
}

void SideActivityCutsceneManager::SetupDecorOfOtherLocation() const {
  const CutsceneProtoScene& scene = SceneRecord(CurrentClip().scene_id);
  const WorldScene& world = *WorldContext().world;
  for (const Ref<CutsceneDecor>& decor : world.decors)
    if (decor && std::ranges::count(scene.decor, decor->proto->id) == 0)
      decor->StateFromCutscene(*G::self->conf, scene.id, world);
}

void SideActivityCutsceneManager::Tick() {
  const std::shared_ptr<CutscenePlayer> player = cutscene_player;  // its end takes it away
  if (is_playing && player) player->Update(Scenes::Get().clock.delta);
}

void SideActivityCutsceneManager::OnCutsceneEnd() {
  if (!std::exchange(is_playing, false)) return;
  SaveWhatStays();
  if (playback_current_index + 1 < std::ssize(playback))
    LoadNextScene();
  else
    CompletePlayback();
}

void SideActivityCutsceneManager::SaveWhatStays() const {
  if (playback_current_mode == Mode::Preview) return;
  const G& g = *G::self;
  cutscene_player->SaveLocationChanges([&g](LocationObject& object) {
    if (object.Owner().Get<IgnoreCutsceneStateRollback>()) g.location_objects->SaveLocationObjectState(object);
  });
  if (!KeepsItsDecor()) return;
  cutscene_player->SaveDecorStates(
      [&g](CutsceneDecor& decor, const CutsceneScene& scene, const CutsceneObjectTimeline& timeline) {
        if (KeepsItsState(*decor.proto)) g.cutscene_decor_states->SaveCutsceneDecor(decor, scene, timeline);
      });
  cutscene_player->SaveCharacterStates(
      [&g](Character& character, const CutsceneScene& scene, const CutsceneObjectTimeline& timeline) {
        if (OutlivesItsScene(*character.proto)) g.character_states->SaveCharacterState(character, scene, timeline);
      });
  cutscene_player->RemoveSaveStatesFromDecor();
}

void SideActivityCutsceneManager::CompletePlayback() {
  is_busy = true;
  const std::shared_ptr<CutscenePlayer> player = std::exchange(cutscene_player, nullptr);
  WorldSceneContext::SwitchRequest request;
  request.cutscene_id = GetIdleSceneId();
  request.do_in_background_before_loading = [this, player] {
    DisposePlayer(*player);
    WorldContext().ReturnCharactersAndDecor();
  };
  request.do_in_background_after_loading = [this] {
    ResetWorldAfterCutscenes();
    is_busy = false;
  };
  request.on_loading_complete =
      playback_complete_handler ? playback_complete_handler : [this] { owner.OpenHudAfterDelay(); };
  request.transition = EnumSceneTransitionMode::Blackout;
  request.idle_setup = IdleSceneSetupMethod::Standard;
  request.preserve_camera_size = player->camera_size->GetSize();
  WorldContext().SwitchToScene(std::move(request));
}

void SideActivityCutsceneManager::DisposePlayer(CutscenePlayer& player) const {
  WorldSceneContext& context = WorldContext();
  player.ResetTimelineStates(playback_current_mode == Mode::Preview);
  player.HideDialogForce();
  player.Close(false);
  if (playback_current_mode == Mode::None) return;
  player.RemoveCutsceneDecor(
      [&context](const CutsceneDecor& decor) { return context.CutsceneDecoreWithoutCutscene(decor); });
  context.RemoveCutesceneDecorWithoutCutscene();
  if (context.cutscene_player) context.HideCharactersAndDecor(*context.cutscene_player->scene.proto);
  if (KeepsCamera()) owner.camera_control->ApplySavedPosition();
}

std::uint32_t SideActivityCutsceneManager::GetIdleSceneId() const {
  if (const auto* festival = dynamic_cast<const ProtoLocationGeoSociety*>(CurrentClip().target_location))
    return festival->default_scene;
  if (GameModeIdle::IsGoToMansionCutsceneDialog(WorldContext().cutscene_id))
    return GameModeIdle::GetGoToMansionCutscene();
  return owner.env_cutscene_id;
}

void SideActivityCutsceneManager::ResetWorldAfterCutscenes() {
  owner.ReplacementMonitorEnable(true);
  if (!GameModeIdle::IsGoToMansion(WorldContext().cutscene_id)) {
    UIQuestMarker::Refresh();
    UIMarkersUtil::Show();
  }
  owner.HoldSpecialOffers(false);
  ResetPlayback(Mode::None, nullptr);
  owner.idle_cutscenes->Refresh();
}

void SideActivityCutsceneManager::ForceStop() {
  if (!cutscene_player || is_loading) return;  // between two scenes the next one is on its way already
  WorldContext().SetCutsceneId(GetIdleSceneId());
  ResetWorldAfterCutscenes();
  cutscene_player.reset();
  is_playing = false;
}

}  // namespace game

// The camera between levels, and what the player may change in the location by tapping it.
#include <algorithm>

#include "common/g.h"
#include "engine/device/preferences.h"
#include "engine/drawing/camera.h"
#include "engine/input/collider_2d.h"
#include "progression/inventory/inventory.h"
#include "records/world/cutscenes.h"
#include "records/world/presentation.h"
#include "save/configs.h"
#include "save/known_records.h"
#include "save/settings_of.h"
#include "ui/loading/ui_loading_fan.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "world/camera/idle_camera_control.h"
#include "world/cutscenes/cutscene_player.h"
#include "world/decor/decor_replacement_monitor.h"
#include "world/festival/festival_square_monitor.h"
#include "world/festival/festive_replacement_monitor.h"
#include "world/hud/ui_idle_hud.h"
#include "world/idle/game_mode_idle.h"
#include "world/locations/location.h"
#include "world/scene/world_scene.h"
#include "world/scene/world_scene_context.h"
#include "world/wardrobe/clothing_replacement_monitor.h"

namespace game {
namespace {

constexpr const char* MANSION_VISITS = "pref__key_go_to_mansion_dialog";
constexpr const char* MANSION_DIALOGS = "pref__key_go_to_mansion_dialog_idx";

const ConfVisitMansion& VisitMansion() {
  return SettingsOf<ConfVisitMansion>(*G::self->conf, "@visit_mansion");
}

}  // namespace

void GameModeIdle::AttachCamera() {
  LocationSetupVisuals();
  if (!std::exchange(initial_camera_position_is_set, true)) camera_control->FocusCameraNow(*world_env().world->focus);
}

void GameModeIdle::LocationSetupVisuals() {
  const Location& location = *world_env().current_location();
  location.Owner().SetActive(true);
  camera_control->BoundsSearchRoot = location.GetCameraBoundsRoot();
  camera_control->cam = world_env().world->camera_component;
  camera_control->SetEnabled(true);
}

bool GameModeIdle::CameraShouldFollowPlayer() const {
  const WorldScene* const world = world_env().world.get();
  const Location* const location = world_env().current_location();  // is off while a level is being entered
  const bool is_shown =
      world && world->IsLoaded() && world->camera_component->IsEnabled() && location && location->Owner().IsActive();
  return entered && camera_is_interactive && is_shown && ui_mode != IdleUIMode::Mesa && !IsInEventCutscene() &&
         !UI::HasWindowsWithTint();
}

void GameModeIdle::InitReplacementMonitors() {
  const G& g = *G::self;
  const auto on_done = [this] { ShowHudAfterDelayWithQuestAndGvntMarkers(); };
  redecorate = std::make_unique<DecorReplacementMonitor>(*g.conf, on_done);
  reclothing = std::make_unique<ClothingReplacementMonitor>(*g.conf, g.tutorial.Get(), *g.equipment_manager, on_done);
  reornament = std::make_unique<FestiveReplacementMonitor>(*g.conf, *g.player_inventory, on_done);
  resquare = std::make_unique<FestivalSquareReplacementMonitor>(on_done);
  side_monitors.clear();  // their features add them when the game has loaded
}

std::vector<IReplacementMonitor*> GameModeIdle::ReplacementMonitors() const {
  std::vector<IReplacementMonitor*> all{redecorate.get(), reclothing.get(), reornament.get(), resquare.get()};
  for (const auto& monitor : side_monitors) all.push_back(monitor.get());
  return all;
}

void GameModeIdle::ReplacementMonitorEnable(bool enable) {
  for (IReplacementMonitor* monitor : ReplacementMonitors()) monitor->Enable(enable);
}

void GameModeIdle::ReplacementMonitorAttachToLocation() {
  world_env().world->camera_component->Owner().GetOrAdd<ColliderRaycaster>();
  for (IReplacementMonitor* monitor : ReplacementMonitors()) monitor->SetLocation(world_env().current_location());
  ReplacementMonitorEnable(true);
}

void GameModeIdle::LocationGoToMansion() {
  Leave();
  const auto& scene = G::self->conf->Get<CutsceneProtoScene>(GetGoToMansionCutscene());
  const auto hide_others = [&scene] { world_env().HideCharacters(scene, false); };
  const auto show_way_back = [this] {
    const auto go_back = [this] { LocationGoBackToTheatre(); };
    UI::OpenAsync(WindowClass::Named("UITransitionMansionTheater"), {.and_then = go_back}).Forget();
  };
  WorldSceneContext::SwitchRequest request;
  request.cutscene_id = scene.id;
  request.do_in_background_after_loading = [this, hide_others] {
    hide_others();
    StartTracking();
  };
  request.idle_setup = IdleSceneSetupMethod::Standard;
  request.on_loading_complete = [this, hide_others, show_way_back] {
    Preferences& visits = Preferences::Get();
    const std::uint32_t dialog = GetGoToMansionCutsceneDialog();
    visits.SetInt(MANSION_VISITS, visits.GetInt(MANSION_VISITS) + 1);
    if (dialog == 0) return show_way_back();
    visits.SetInt(MANSION_DIALOGS, visits.GetInt(MANSION_DIALOGS) + 1);
    LoadEventCutscene(dialog, [hide_others, show_way_back] {
      hide_others();
      show_way_back();
    });
  };
  world_env().SwitchToScene(std::move(request));
}

void GameModeIdle::LocationGoBackToTheatre() {
  Leave();
  WorldSceneContext::SwitchRequest request;
  request.cutscene_id = env_cutscene_id;
  request.do_in_background_after_loading = [this] {
    world_env().ReturnCharactersAndDecor();
    StartTracking();
  };
  request.idle_setup = IdleSceneSetupMethod::Standard;
  request.on_loading_complete = [this] { OpenHud(); };
  world_env().SwitchToScene(std::move(request));
}

// Each dialog plays on one of the first visits, and then one plays on every third visit.
std::uint32_t GameModeIdle::GetGoToMansionCutsceneDialog() {
  const auto dialogs = KnownRecords<ConfBase>(*G::self->conf, VisitMansion().cutscene_dialogues);
  const auto count = std::int32_t(std::ssize(dialogs));
  const std::int32_t visits = Preferences::Get().GetInt(MANSION_VISITS);
  if (count == 0 || (visits >= count && (visits + 1) % 3 != 0)) return 0;
  return dialogs[std::size_t(Preferences::Get().GetInt(MANSION_DIALOGS) % count)]->id;
}

void GameModeIdle::LocationSwitchCloseHUD() {
  if (UIIdleHud* hud = UI::Find<UIIdleHud>(UI::Any)) hud->CloseSelf();
  // The screens over the festival's place stay, too.
  UI::CloseAllExcept(UIExtensions::TypesAllowedDuringLoading(
      {&WindowClass::Of<UILoadingFan>(), &WindowClass::Of<UIIdleHud>(), &WindowClass::Named("UIGvntGeoSocietyHud")}));
  if (AScreenReplacesHud()) SetUIModeDefault();  // its screen has gone with the others
}

std::uint32_t GameModeIdle::GetGoToMansionCutscene() {
  return VisitMansion().go_to_cutscene;
}

bool GameModeIdle::IsGoToMansion(std::uint32_t cutscene_id) {
  return cutscene_id == GetGoToMansionCutscene();
}

bool GameModeIdle::IsGoToMansionCutsceneDialog(std::uint32_t cutscene_id) {
  return std::ranges::count(VisitMansion().cutscene_dialogues, cutscene_id) > 0;
}

// Switching to another location while the time between levels goes on

Task<void> GameModeIdle::LocationSwitch(std::uint32_t scene_id, Action before_loading) {
  is_loc_switching = true;
  LocationSwitchCloseHUD();
  if (before_loading) before_loading();
  WorldSceneContext& context = world_env();  // it lives as long as the game
  context.SetCutsceneId(scene_id);
  const Ref<GameModeIdle> self = this;
  co_await context.LoadWorld();
  if (!self) co_return;
  context.CreatePlayer();
  is_loc_switching = false;
}

void GameModeIdle::LocationSwitchCompleteMain() {
  LocationSwitchCompleteBase();
  WorldSceneContext& context = world_env();
  Location& location = *context.current_location();
  if (location.HasGeoSocietyMarkerChild()) camera_control->FocusCameraNow(*location.GetGeoSocietyMarkerChild());
  context.ReturnCharactersAndDecor();
  context.SetupForIdleMode();
  new_special_offers_are_allowed = true;
  OpenHud();
}

void GameModeIdle::LocationSwitchCompleteBase() {
  LocationSetupVisuals();
  world_env().HideCharactersAndDecor(*world_env().cutscene_player->scene.proto);
  StartTracking();
}

}  // namespace game

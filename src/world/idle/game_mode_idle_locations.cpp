// The camera between levels, and what the player may change in the location by tapping it.
#include <algorithm>

#include "common/g.h"
#include "engine/drawing/camera.h"
#include "engine/input/collider_2d.h"
#include "progression/inventory/inventory.h"
#include "records/world/presentation.h"
#include "save/configs.h"
#include "ui/loading/ui_loading_fan.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "world/camera/idle_camera_control.h"
#include "world/decor/decor_replacement_monitor.h"
#include "world/festival/festival_monitors.h"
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

const ConfVisitMansion& VisitMansion() {
  return G::self->conf->Get<ConfVisitMansion>("@visit_mansion");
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
  const bool is_shown = world && world->IsLoaded() && world->camera_component->IsEnabled();
  return entered && camera_is_interactive && is_shown && !IsInEventCutscene() && !UI::HasWindowsWithTint();
}

void GameModeIdle::InitReplacementMonitors() {
  const G& g = *G::self;
  const auto on_done = [this] { ShowHudAfterDelayWithQuestAndGvntMarkers(); };
  redecorate = std::make_unique<DecorReplacementMonitor>(*g.conf, on_done);
  reclothing = std::make_unique<ClothingReplacementMonitor>(*g.conf, g.tutorial.Get(), *g.equipment_manager, on_done);
  reornament = std::make_unique<FestiveReplacementMonitor>(*g.conf, *g.player_inventory, on_done);
  resquare = std::make_unique<FestivalSquareReplacementMonitor>(on_done);
  battle_pass_replacement_monitor =
      std::make_unique<BattlePassReplacementMonitor>(*g.conf, *g.player_inventory, on_done);
}

void GameModeIdle::ReplacementMonitorSetLocation(Location* location) {
  redecorate->SetLocation(location);
  reclothing->SetLocation(location);
  reornament->SetLocation(location);
  resquare->SetLocation(location);
  battle_pass_replacement_monitor->SetLocation(location);
}

void GameModeIdle::ReplacementMonitorEnable(bool enable) {
  redecorate->Enable(enable);
  reclothing->Enable(enable);
  reornament->Enable(enable);
  resquare->Enable(enable);
  battle_pass_replacement_monitor->Enable(enable);
  BattlePassInteractiveDecorHandler::enable = enable;
}

void GameModeIdle::ReplacementMonitorAttachToLocation() {
  world_env().world->camera_component->Owner().GetOrAdd<ColliderRaycaster>();
  ReplacementMonitorSetLocation(world_env().current_location());
  ReplacementMonitorEnable(true);
}

// stub: the trip to the mansion and back, and the switch to another location

void GameModeIdle::LocationSwitchCloseHUD() {
  if (UIIdleHud* hud = UI::Find<UIIdleHud>(UI::Any)) hud->CloseSelf();
  // stub: the screens of the festival's location stay, too
  UI::CloseAllExcept(
      UIExtensions::TypesAllowedDuringLoading({&WindowClass::Of<UILoadingFan>(), &WindowClass::Of<UIIdleHud>()}));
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

}  // namespace game

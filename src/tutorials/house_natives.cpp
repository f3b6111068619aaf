// Script functions for lessons in the house: they move its camera, and begin levels and cutscenes.
#include <memory>

#include "common/g.h"
#include "engine/base/error.h"
#include "engine/drawing/camera.h"
#include "engine/scene/scene.h"
#include "match3/flow/level_sequence_manager.h"
#include "records/world/cutscenes.h"
#include "save/configs.h"
#include "tutorials/tutorial_natives.h"
#include "ui/ui.h"
#include "world/camera/idle_camera_control.h"
#include "world/idle/game_mode_idle.h"
#include "world/next_level.h"
#include "world/quests/world_ui_marker.h"
#include "world/scene/world_scene.h"
#include "world/scene/world_scene_context.h"

namespace game {
namespace {

// Goes by way of the screen: the world's camera gives the point on the screen, and the UI's camera
// turns that into a place among the windows.
Vec3 Script_TutorialWorld2UI(Vec3 pos) {
  const Camera& eye = *GameModeIdle::world_env().world->camera_component;
  return UI::camera->ScreenToWorld(eye.WorldToScreen(pos));
}

// The camera control starts the move and returns how long it takes, and the wait counts that down
// by the clock. A move of 1 second at 0.25 a tick waits four ticks, and one of 0 or less doesn't
// wait at all.
Wait<> FocusCameraOn(Vec3 position, float camera_size) {
  float left = G::self->idle_mode->camera_control->FocusCameraOn(position, camera_size);
  for (; left > 0; left -= Scenes::Get().clock.delta) co_await NextTick{};
}

// The position is read once, at the call. The camera doesn't follow a target that moves on, and
// the wait doesn't need the target to stay alive.
Wait<> Script_TutorialFocusOn(SceneObject& target, float camera_size) {
  return FocusCameraOn(target.transform.Position(), camera_size);
}

// The marker is a window, so its own position is no use to the world's camera. The place it stands
// for comes from the WorldUIMarker on the same object.
Wait<> Script_TutorialFocusOnMarker(UIWindowBase& marker, float camera_size) {
  const auto* place = marker.Owner().Get<WorldUIMarker>();
  if (!place) throw Error(marker.Owner().Name() + " marks nothing in the world");
  return FocusCameraOn(place->GetWorldPosition(), camera_size);
}

// Without the house there is no idle mode and the call does nothing. The same goes for the
// replacement monitor below.
void Script_TutorialEnableCameraControls(bool enable) {
  if (G::self->idle_mode) G::self->idle_mode->camera_is_interactive = enable;
}

void Script_TutorialEnableReplacementMonitor(bool enable) {
  if (G::self->idle_mode) G::self->idle_mode->ReplacementMonitorEnable(enable);
}

// When PlayNextLevel answers false, the hud of the current location opens instead, so the player
// still gets something to go on with.
void Script_TutorialSuggestPlayM3() {
  if (!UIM3Helper::PlayNextLevel(true)) G::self->idle_mode->OpenHudForCurLocation();
}

void Script_TutorialPlayM3() {
  G::self->idle_mode->ForcePlayM3(*G::self->m3_levels->GetMainSequence());
}

// Fails when its window goes, or another cutscene takes its place.
Wait<> Script_TutorialShowCutscene(UIWindowBase& target, std::uint32_t cutscene_id) {
  // Shared with the callback, so the count is 2 while the callback exists and falls to 1 once it
  // is dropped.
  const auto has_ended = std::make_shared<bool>(false);  // the cutscene may outlive this wait
  G::self->idle_mode->PlayWindowCutscene(target.Owner(), G::self->conf->Get<CutsceneProtoScene>(cutscene_id),
                                         [has_ended] { *has_ended = true; });
  // The flag is read before the count. A cutscene that has ended may have dropped its callback
  // too, and that must not pass for a failure.
  while (!*has_ended) {
    if (has_ended.use_count() == 1) co_await Fail{};  // who would have told is gone
    co_await NextTick{};
  }
}

}  // namespace

// The list is built at the first call and shared after that. The 0 behind the parameter names is
// the default of the last one, camera_size.
const NativeList& TutorialHouseNatives() {
  static const NativeList natives{
      Fn("TutorialWorld2UI", Script_TutorialWorld2UI, {"pos"}),
      Fn("TutorialFocusOn", Script_TutorialFocusOn, {"target:Transform", "camera_size"}, 0),
      Fn("TutorialFocusOnMarker", Script_TutorialFocusOnMarker, {"marker:UIWindow", "camera_size"}, 0),
      Fn("TutorialEnableCameraControls", Script_TutorialEnableCameraControls, {"enable"}),
      Fn("TutorialEnableReplacementMonitor", Script_TutorialEnableReplacementMonitor, {"enable"}),
      Fn("TutorialSuggestPlayM3", Script_TutorialSuggestPlayM3),
      Fn("TutorialPlayM3", Script_TutorialPlayM3),
      Fn("TutorialShowCutscene", Script_TutorialShowCutscene, {"target:UIWindow", "cutscene_id"}),
  };
  return natives;
}

}  // namespace game

/*
 * Gives scripts control of the match camera, of the masks at the sides of the field, and a way to
 * wait for the next field. Camera moves turn eased time into a distance along a path of points and
 * set the position anew on each frame. The masks are driven through one animator below the
 * window's camera root, whose layers are named after the sides. The functions that wait hold
 * references to what may vanish between frames and check them after each wait.
 */
#include "engine/drawing/camera.h"

#include <algorithm>

#include "engine/base/easing.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "match3/nodes/window/window_natives.h"
#include "match3/view/ui_field.h"
#include "match3/view/ui_m3.h"
#include "ui/ui.h"

namespace game {
namespace {

// Looks the camera up anew for each use, so a move that lasts many frames keeps no pointer to it.
Transform& CameraPlace() {
  return native::Required(UI::camera.Get()).Owner().transform;
}

// PointOn returns the point at this distance from the path's start.
Vec3 PointOn(const std::vector<Vec3>& path, float distance) {
  // Takes off the length of each step until the rest fits into one. On the path (0,0,0), (3,0,0),
  // (3,4,0) a distance of 5 leaves 2 after the first step, which is half of the second, so the
  // result is (3,2,0).
  for (std::size_t i = 1; i < path.size(); ++i) {
    const Vec3 step = path[i] - path[i - 1];
    const float length = step.Length();
    // A step between two equal points has no length to divide by, so its start is returned.
    if (length >= distance) return length <= 0.00001f ? path[i - 1] : path[i - 1] + step * (distance / length);
    distance -= length;
  }
  return path.size() == 1 ? path.front() : path.back();
}

// With a duration of 0 the loop is skipped and the camera jumps to the end of the path.
Wait<> Script_M3UIMoveCamera(std::vector<Vec3> path, float duration) {
  if (path.empty()) throw Error("M3UIMoveCamera: no way to go");
  float total_len = 0;
  for (std::size_t i = 1; i < path.size(); ++i) total_len += (path[i] - path[i - 1]).Length();
  for (float total_time = 0; total_time < duration; total_time += Scenes::Get().clock.delta) {
    CameraPlace().SetPosition(PointOn(path, Ease(Easing::CubicEaseInOut, total_time / duration) * total_len));
    co_await NextTick{};
  }
  // The loop stops once the time is up, usually short of the last point, so the end is set exactly
  // here.
  CameraPlace().SetPosition(path.back());
}

Vec3 Script_M3UIGetCurCameraPosition() {
  return CameraPlace().Position();
}
// The camera's present z is passed on, so the zone's position is worked out for the depth it has
// now. An unknown field or zone index throws.
Vec3 Script_M3UIGetCameraPosition(UIM3& ui, M3Sim& m3, std::uint32_t field, std::uint32_t zone) {
  const M3Field& m3_field = *m3.fields.at(field);
  const auto view = ui.FindField(m3_field);
  return native::Required(view.get()).GetCameraPosition(*m3_field.zones.at(zone), CameraPlace().Position().z);
}

// No window gives null, which the callers accept, but a window without the masks object is an
// error.
Animator* MaskAnimator(UIM3* ui) {
  if (!ui) return nullptr;
  SceneObject* masks = ui->CameraGetRoot()->Find("camera_m3/m3_field_masks");
  if (!masks) throw Error("Child not found camera_m3/m3_field_masks in " + ui->CameraGetRoot()->Path());
  return masks->Get<Animator>();
}

Wait<> Script_M3UIFieldMaskShowSide(UIM3* ui, std::string side, bool enable, float duration) {
  const Ref<Animator> animator(MaskAnimator(ui));
  const int layer = animator ? animator->LayerIndex(side) : -1;
  if (layer < 0) co_return;
  const float end = enable ? 1 : 0;
  for (float total_time = 0; animator && total_time < duration; total_time += Scenes::Get().clock.delta) {
    if (animator->LayerWeight(layer) == end) break;
    const float done = std::clamp(total_time / duration, 0.0f, 1.0f);
    animator->SetLayerWeight(layer, enable ? done : 1 - done);
    co_await NextTick{};
  }
  if (animator) animator->SetLayerWeight(layer, end);
}
void Script_M3UIFieldMaskSetSize(UIM3* ui, std::uint32_t width, std::uint32_t height) {
  Animator* animator = MaskAnimator(ui);
  if (!animator) return;
  animator->SetFloat("TilesX", float(width));
  animator->SetFloat("TilesY", float(height));
}

Wait<> Script_M3UIWaitNextField(UIM3& ui) {
  const Ref<UIM3> window(&ui);
  bool showed_new_field = false;
  // Declared after the flag that its handler sets, so it is destroyed before the flag is.
  const Subscription switched = ui.m3->OnNextFieldSwitchFinish.Subscribe([&](M3Field*) { showed_new_field = true; });
  while (!showed_new_field) {
    // A window that is gone will switch no more fields, so the script fails here instead of
    // waiting for ever.
    if (!window) co_await Fail{};
    co_await NextTick{};
  }
}

}  // namespace

const NativeList& CameraNatives() {
  static const NativeList natives{
      Fn("M3UIMoveCamera", Script_M3UIMoveCamera, {"path", "duration"}),
      Fn("M3UIGetCameraPosition", Script_M3UIGetCameraPosition, {"ui", "m3", "field", "zone"}),
      Fn("M3UIGetCurCameraPosition", Script_M3UIGetCurCameraPosition),
      Fn("M3UIFieldMaskShowSide", Script_M3UIFieldMaskShowSide, {"ui", "side", "enable", "duration"}),
      Fn("M3UIFieldMaskSetSize", Script_M3UIFieldMaskSetSize, {"ui", "width", "height"}),
      Fn("M3UIWaitNextField", Script_M3UIWaitNextField, {"ui"}),
  };
  return natives;
}

}  // namespace game

/*
 * Turns the player's drags, pinches and wheel steps into a camera position and zoom that stay
 * within the location's bounds. Each update reads the gestures, which change the relative position
 * cam_pos_rel and the view size, then lets the pan coast, and last of all applies the bounds and
 * writes the position to the camera. Whatever moves the camera directly must therefore bring
 * cam_pos_rel up to date, or the next update puts the camera back.
 */
#include "world/camera/idle_camera_control.h"

#include <algorithm>

#include "common/object_tree.h"
#include "core/log.h"
#include "core/math_utils.h"
#include "engine/content/layout.h"
#include "engine/device/preferences.h"
#include "engine/drawing/camera.h"
#include "engine/scene/component_class.h"
#include "engine/scene/scene.h"
#include "ui/ui.h"
#include "ui/windows/layer.h"
#include "world/camera/idle_camera_bounds.h"

namespace game {
namespace {

constexpr float SLOWEST_SQR = 0.00001f;  // a slower camera stands

// Damping returns the share of a distance that a critically damped step from rest leaves.
float Damping(float smoothing_time) {
  // With a frame of 0.02 s and a smoothing time of 0.08, x is 0.5 and the share is 1.5 / 1.649,
  // about 0.91. The smoothing time must be above 0.
  const float x = 2 * Scenes::Get().clock.delta / smoothing_time;
  return (1 + x) / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
}

Rect AroundOrigin(Vec2 size) {
  return {-size.x / 2, -size.y / 2, size.x, size.y};
}

// RangeWithin returns where the camera's middle may be. A view that is larger than the bounds stays in their middle.
Rect RangeWithin(Rect bounds, Vec2 half_view) {
  // Bounds 25 wide and a half view of 4 leave a range 17 wide, from -8.5 to 8.5.
  return AroundOrigin(
      {std::max(bounds.width - 2 * half_view.x, 0.0f), std::max(bounds.height - 2 * half_view.y, 0.0f)});
}

}  // namespace

IdleCameraControl& IdleCameraControl::AddOnce(SceneObject& root) {
  auto& control = AddComponentOnce<IdleCameraControl>(root);
  // The layout is made just to read its component's values, and goes as soon as they are copied.
  SceneObject& tuning = MakeLayout("main/idle_camera", nullptr, false);
  CopyFields(AsComponent<IdleCameraControl>(tuning), {}, control, {});
  tuning.Destroy();
  return control;
}

EnumCameraBoundsStage IdleCameraControl::current_stage() {
  return EnumCameraBoundsStage(Preferences::Get().GetInt(KEY_STAGE, 0));
}

void IdleCameraControl::current_stage(EnumCameraBoundsStage stage) {
  Preferences::Get().SetInt(KEY_STAGE, int(stage));
}

void IdleCameraControl::SetStage(EnumCameraBoundsStage stage) {
  if (stage == current_stage()) return;
  // The stage is stored even without a camera; OnEnabled resolves the bounds once there is one.
  current_stage(stage);
  if (!cam) return;
  ResolveBounds();
  // New bounds move the origin, so the same camera place gets new relative coordinates.
  UpdateRelPosFromTfm();
}

void IdleCameraControl::SavePosition() {
  if (!cam) return;
  saved_pos_rel = cam_pos_rel;
  saved_size = cam->Size();
  have_saved_pos = true;
}

void IdleCameraControl::ApplySavedPosition() {
  if (!have_saved_pos || !cam) return;
  cam_pos_rel = saved_pos_rel;
  cam->Placement().SetPosition(CamPosRel2Abs(cam_pos_rel));
  SetCamOrthSize(saved_size);
  DeleteSavedPosition();
}

void IdleCameraControl::DeleteSavedPosition() {
  saved_pos_rel = {};
  saved_size = 0;
  have_saved_pos = false;
}

void IdleCameraControl::OnEnabled() {
  StopPan();  // the release may have come while it was off
  if (!cam) return;
  ResolveBounds();
  extents = CalcViewportExtents(*cam);
  UpdateRelPosFromTfm();
}

void IdleCameraControl::Update() {
  if (!cam) return;
  const Input& input = Input::Get();
  if (input.ButtonWentDown()) TryStartPan();
  // Two touches go before the button, so a pinch is not taken for a drag as well. The pinch also
  // ends the pan, and a finger that stays down moves nothing until the next press.
  if (input.Touches().size() == 2)
    UpdatePinchZoom();
  else if (input.ButtonIsDown())
    UpdatePan();
  else if (input.ButtonWentUp())
    is_panning = false;
  UpdateMouseWheelZoom();
  UpdatePanInertia();
  RestrictWithinBounds();
}

void IdleCameraControl::TryStartPan() {
  is_panning = !IsPointerOverUI();
  pan_start = GetPanPosition();
}

void IdleCameraControl::StopPan() {
  is_panning = false;
  pan_inertia_velocity = {};
}

void IdleCameraControl::UpdatePan() {
  if (!is_panning) return;
  // The camera moves against the pointer so that the grabbed spot returns under it: grabbed at 3,
  // pointer now over 5, camera at 1 gives 1 + 3 - 5 = -1.
  const Vec2 moved_to = RestrictWithinBoundsRel(PanBoundsHard, cam_pos_rel + pan_start - GetPanPosition());
  const float delta = Scenes::Get().clock.delta;
  // Speed is taken from the move after clamping, so pushing against the hard edge stores no speed
  // to coast with. A frame without duration gives 0 instead of a division by zero.
  pan_inertia_velocity = delta > 0 ? (moved_to - cam_pos_rel) / delta : Vec2{};
  cam_pos_rel = moved_to;
}

void IdleCameraControl::UpdatePinchZoom() {
  const Touch& first = Input::Get().Touches()[0];
  const Touch& second = Input::Get().Touches()[1];
  const Vec2 span = first.position - second.position;
  // Taking each finger's own step back gives the span of the frame before. Fingers that go from
  // 100 to 120 pixels apart give 20 * 0.005 = 0.1, a smaller size and so a closer view.
  const Vec2 span_before = span - first.delta + second.delta;
  Zoom((span.Length() - span_before.Length()) * ZoomPinchSensitivity);
  is_panning = false;
}

// UpdateMouseWheelZoom leaves the wheel to a window below the pointer: it scrolls a list there.
void IdleCameraControl::UpdateMouseWheelZoom() {
  const float steps = Input::Get().Wheel().y;
  // Zoom runs even for 0: it renews zoom_size_clamped from the present size. Without that, the
  // spring in RestrictWithinBounds would pull a size set by a flight or a restored view back to an
  // old value.
  Zoom(steps != 0 && !IsPointerOverUI() ? steps * ZoomWheelSensitivity : 0);
}

void IdleCameraControl::UpdatePanInertia() {
  if (is_panning || pan_inertia_velocity.SqrLength() < SLOWEST_SQR) return;
  pan_inertia_velocity *= Damping(PanInertiaTimeSec);
  cam_pos_rel += pan_inertia_velocity * Scenes::Get().clock.delta;
}

void IdleCameraControl::Zoom(float diff) {
  // With a maximum of 4 and an extra of 0.1, a size of 4.2 is shown as it is, since up to 4.4 is
  // allowed, while zoom_size_clamped becomes 4 and draws it back.
  const float size = cam->Size() - diff;
  zoom_size_clamped = std::clamp(size, ZoomOrthSizeMin, ZoomOrthSizeMax);
  SetCamOrthSize(std::clamp(size, ZoomOrthSizeMin * (1 - ZoomOrthSizeExtraPercent),
                            ZoomOrthSizeMax * (1 + ZoomOrthSizeExtraPercent)));
}

bool IdleCameraControl::IsPointerOverUI() {
  const EventSystem* events = EventSystem::Current();
  if (!events) return false;
  // The list is a member so that its memory serves again; it is emptied below, once the top hit
  // has been judged.
  events->Raycast(Input::Get().PointerPosition(), pan_start_raycasts);
  const PointerHit* top = pan_start_raycasts.empty() ? nullptr : &pan_start_raycasts.front();
  // Objects that a window has added to itself since it opened may be on any layer.
  const bool is_over = top && (top->object->Layer() == Layer::ui || top->camera == UI::camera);
  pan_start_raycasts.clear();
  return is_over;
}

Vec2 IdleCameraControl::GetPanPosition() const {
  return CamPosAbs2Rel(cam->ScreenToWorld(Input::Get().PointerPosition()));
}

void IdleCameraControl::ResolveBounds() {
  std::vector<IdleCameraBounds*> all;
  if (BoundsSearchRoot)
    BoundsSearchRoot->CollectInChildren(all, Search::ActiveOnly);
  else
    Scenes::Get().Collect(all);
  // Without bounds the former origin and rectangles stay in force.
  if (all.empty()) return Log::Error("Camera bounds not found in scene");
  const IdleCameraBounds& bounds = PickBounds(all);
  cam_bounds_origin = GetBoundsOriginPos(bounds.Placement().Position());
  PanBoundsHard = AroundOrigin(bounds.BoundsSizeHard);
  PanBoundsSoft = AroundOrigin(bounds.BoundsSizeSoft);
}

const IdleCameraBounds& IdleCameraControl::PickBounds(const std::vector<IdleCameraBounds*>& all) {
  const auto found = std::ranges::find(all, current_stage(), &IdleCameraBounds::stage);
  // A location without bounds for the current stage uses the first ones found.
  return found != all.end() ? **found : *all.front();
}

// GetBoundsOriginPos takes both points at one depth, or the camera would creep along its axis each time.
Vec3 IdleCameraControl::GetBoundsOriginPos(Vec3 point) const {
  const Vec3 middle = cam->ViewportToWorld({0.5f, 0.5f, 0});
  const Vec3 seen_at = cam->ScreenToWorld(cam->WorldToScreen(point).XY());
  // Gives the place where the camera would have the point in the middle of its view: the camera's
  // own place, shifted by the way from the middle to where the point is seen now.
  return cam->Placement().Position() - (middle - seen_at);
}

void IdleCameraControl::RestrictWithinBounds() {
  const Vec2 excess = CalcBoundsExcess(PanBoundsHard, cam_pos_rel, extents);
  cam_pos_rel += excess;
  // The excess points back inside, so an opposite sign means the pan is still heading out. Just
  // that axis stops, and the camera can slide along the edge.
  if (excess.x * pan_inertia_velocity.x < 0) pan_inertia_velocity.x = 0;
  if (excess.y * pan_inertia_velocity.y < 0) pan_inertia_velocity.y = 0;

  const Vec2 pos_resistance_rel = CalcResistanceRel(cam_pos_rel);
  // The soft pull waits until the finger lets go, or it would work against the drag.
  if (!is_panning && pos_resistance_rel.SqrLength() > SLOWEST_SQR)
    cam_pos_rel += pos_resistance_rel * Scenes::Get().clock.delta;

  if (!Approximately(cam->Size(), zoom_size_clamped))
    SetCamOrthSize(zoom_size_clamped + (cam->Size() - zoom_size_clamped) * Damping(ZoomResistanceTime));
  cam->Placement().SetPosition(CamPosRel2Abs(cam_pos_rel));
}

Vec3 IdleCameraControl::RestrictWithinBounds(Rect bounds, Vec3 position, float orth_size) const {
  const Vec2 rel = CamPosAbs2Rel(position);
  // The half view comes from the size asked about and not from `extents`, because a flight asks
  // about a zoom that the camera does not have yet.
  return CamPosRel2Abs(rel + CalcBoundsExcess(bounds, rel, {orth_size * cam->Aspect(), orth_size}));
}

Vec2 IdleCameraControl::RestrictWithinBoundsRel(Rect bounds, Vec2 position) const {
  return position + CalcBoundsExcess(bounds, position, extents);
}

Vec2 IdleCameraControl::CalcBoundsExcess(Rect bounds, Vec2 position, Vec2 half_view) {
  const Rect range = RangeWithin(bounds, half_view);
  // The result is the step back into the range, zero inside it: for a range up to 8.5, a position
  // of 10 gives -1.5.
  return Vec2{std::clamp(position.x, range.x, range.Right()), std::clamp(position.y, range.y, range.Top())} - position;
}

Vec2 IdleCameraControl::CalcResistanceRel(Vec2 position) const {
  const Rect soft = RangeWithin(PanBoundsSoft, extents);
  const Rect hard = RangeWithin(PanBoundsHard, extents);
  // `soft` and `hard` both lie evenly around 0.
  const auto along = [](float v, float soft_max, float hard_max) {
    // The ratio is worked out on the distance from the middle, then given the sign that points
    // back to it.
    return -std::copysign(CalcResistanceRatio(std::abs(v), soft_max, hard_max), v);
  };
  return Vec2{along(position.x, soft.Right(), hard.Right()), along(position.y, soft.Top(), hard.Top())} *
         PanResistanceForce;
}

float IdleCameraControl::CalcResistanceRatio(float v, float min, float max) {
  // Equal limits, as when the view fills both bounds, would divide by zero. With a soft limit of 6
  // and a hard one of 8, a place at 7 gives 0.5, which at a force of 8 is 4 units a second.
  return min == max ? 0 : Clamp01((v - min) / (max - min));
}

Vec3 IdleCameraControl::ToWorldAxes(Vec2 rel) const {
  return MathUtils::TfmAxes2DToWorld(rel, cam->Placement());
}

Vec2 IdleCameraControl::ToCamAxes(Vec3 abs) const {
  return MathUtils::WorldToTfmAxes2D(abs, cam->Placement());
}

void IdleCameraControl::UpdateRelPosFromTfm() {
  cam_pos_rel = CamPosAbs2Rel(cam->Placement().Position());
}

void IdleCameraControl::SetCamOrthSize(float size) {
  // Size changes go through here so that `extents`, on which the bounds depend, stays in step with
  // the camera.
  cam->SetSize(size);
  extents = CalcViewportExtents(*cam);
}

}  // namespace game

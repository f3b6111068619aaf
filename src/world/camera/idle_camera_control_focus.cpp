// Moves of the idle camera that the game itself makes.
#include <algorithm>

#include "engine/drawing/camera.h"
#include "engine/motion/tween.h"
#include "ui/ui.h"
#include "world/camera/ground.h"
#include "world/camera/idle_camera_control.h"
#include "world/rendering/light_buffer.h"

namespace game {

float IdleCameraControl::FocusCameraOn(Vec3 position, float orth_size) {
  return FocusCamera({.orth_size = orth_size > 0 ? orth_size : cam->Size(), .position = position, .padding = {}});
}

float IdleCameraControl::FocusCamera(CameraFocusData spec) {
  // Counted before the early return, so even a call that moves nothing ends the flight in
  // progress.
  ++flights;
  const Vec3 initial_position = cam->Placement().Position();
  const float initial_size = cam->Size();
  const float size = std::clamp(spec.orth_size, ZoomOrthSizeMin, ZoomOrthSizeMax);
  if (IsSamePosition(initial_position, spec.position) && std::abs(initial_size - size) < 0.1f) return 0;

  const Vec3 focus_position = GetPositionToFocusOnRestricted(spec.position, size);
  const float distance = (focus_position - initial_position).Length();
  // The view widens halfway by the distance: 6 units give 3, and from 7 on the default cap of 3.5
  // holds. The inner max keeps the clamp's limits in order when the target size is above that cap.
  float intermediate_size = std::clamp(distance * 0.5f, size, std::max(size, FocusMaxSize));
  // A start that is already wider goes straight towards the target: from 4 to 2 over a short way,
  // the middle size is 3.
  if (intermediate_size < initial_size) intermediate_size = initial_size + (size - initial_size) * 0.5f;
  const float duration = CalcFocusDuration(distance, initial_size, size);
  // Speed left over from a drag would otherwise carry the camera on during the flight and after
  // it.
  StopPan();
  Fly(focus_position, intermediate_size, size, duration);
  return duration;
}

// Tweens run after the frame's updates, so they win over the control's own placing.
void IdleCameraControl::Fly(Vec3 to, float intermediate_size, float size, float duration) {
  const Ref<IdleCameraControl> self = this;
  // Each step of a tween asks this first, since by then the control or camera may be gone or a
  // newer flight may have begun.
  const auto goes_on = [self, flight = flights] { return self && self->cam && self->flights == flight; };
  const auto zoom = [self, goes_on](float from, float until) {
    return [=](SceneObject&, float t) {
      if (!goes_on()) return;
      self->SetCamOrthSize(Lerp(from, until, t));
      self->RefreshLight();
    };
  };
  const auto move = [self, goes_on, from = cam->Placement().Position(), to](SceneObject& camera, float t) {
    if (!goes_on()) return;
    camera.transform.SetPosition(Lerp(from, to, t));
    // The control's update places the camera from cam_pos_rel, so without this it would jump back
    // in the next frame.
    self->UpdateRelPosFromTfm();
    self->pan_start = self->GetPanPosition();  // a finger that came down meanwhile takes the view on from here
    self->RefreshLight();
  };
  constexpr Easing easing = Easing::QuadraticEaseInOut;
  const float half = duration / 2;
  Tweens& tweens = Tweens::Get();
  tweens.Run(cam->Owner(), half, zoom(cam->Size(), intermediate_size), {.easing = easing});
  // The second half waits for the first and starts at the size where that one ends; the move spans
  // both.
  tweens.Run(cam->Owner(), duration - half, zoom(intermediate_size, size), {.delay = half, .easing = easing});
  tweens.Run(cam->Owner(), duration, move, {.easing = easing});
}

void IdleCameraControl::RefreshLight() const {
  if (auto* light = cam->Owner().GetInChildren<LightBuffer>()) light->MatchCamera();
}

void IdleCameraControl::FocusCameraNow(const SceneObject& object) {
  cam->Placement().SetPosition(GetPositionToFocusOn(object, cam->Size()));
  UpdateRelPosFromTfm();
}

std::function<void()> IdleCameraControl::WayBack() {
  // The ground point is kept, not the camera's place, because FocusCameraOn expects the point to
  // look at.
  const Vec3 place = GetCameraGroundPosition(cam->Placement().Position());
  return [self = Ref(this), place, size = cam->Size()] {
    if (self && self->cam) self->FocusCameraOn(place, size);
  };
}

float IdleCameraControl::CalcFocusDuration(float distance, float source_size, float target_size) {
  // Three units take 1 s at the slower rate and 6 units also 1 s at the faster one; 12 would take
  // 2 s and are cut to 1.5. The longer of move and zoom decides.
  const float to_move = distance / (distance > 5 ? 6.0f : 3.0f);
  const float to_zoom = std::abs(target_size - source_size) / 1.5f;
  return std::clamp(std::max(to_move, to_zoom), 0.4f, 1.5f);
}

bool IdleCameraControl::IsInViewport(const std::vector<Vec3>& points) const {
  const Camera& windows = *UI::camera;
  const Rect whole = windows.viewport;
  // For a whole viewport from 0 to 1, this leaves 0.05 to 0.95 across and 0.25 to 0.8 upwards.
  const Rect safe{whole.x + 0.05f, whole.y + 0.25f, whole.width - 0.1f, whole.height - 0.45f};
  return std::ranges::all_of(points, [&](Vec3 point) {
    return safe.Contains(windows.WorldToViewport(windows.ScreenToWorld(cam->WorldToScreen(point))).XY());
  });
}

bool IdleCameraControl::TryFindFocusOnManyOjects(const std::vector<Vec3>& points, float max_cam_zoom, Vec3& position,
                                                 float& size) {
  // Both results start as the present view, so they hold usable values even when the answer is
  // false.
  const Vec3 initial_position = position = cam->Placement().Position();
  const float initial_size = size = cam->Size();
  // An empty list also ends here, as all of no points are in view, so CalcCenter below has at
  // least one point to divide by.
  if (IsInViewport(points)) return true;
  if (points.size() == 1) {
    position = GetPositionToFocusOn(points.front());
    return true;
  }

  const float limit = std::min(max_cam_zoom, ZoomOrthSizeMax);
  bool is_found = false;
  for (float tried = initial_size; tried < limit && !is_found; tried += 0.2f) {
    // The camera itself tries each size, because IsInViewport and CalcCenter ask it for its view.
    // Sizes grow by 0.2, so the first that fits is the closest of those tried.
    SetCamOrthSize(std::clamp(tried, ZoomOrthSizeMin, ZoomOrthSizeMax));
    cam->Placement().SetPosition(CalcCenter(points));
    is_found = IsInViewport(points);
  }
  if (is_found) {
    position = cam->Placement().Position();
    size = cam->Size();
  }
  // The trial is undone before returning, in size, position and relative coordinates, so the
  // caller decides whether to fly there.
  SetCamOrthSize(initial_size);
  cam->Placement().SetPosition(initial_position);
  UpdateRelPosFromTfm();
  return is_found;
}

Vec3 IdleCameraControl::GetPositionToFocusOn(Vec3 point) const {
  const Vec3 position = cam->Placement().Position();
  // Keeps the camera's offset from the ground point it sees: at (0, 10, -10) looking at the
  // origin, a point (3, 0, 2) gives (3, 10, -8).
  return point + position - GetCameraGroundPosition(position);
}

Vec3 IdleCameraControl::GetPositionToFocusOn(const SceneObject& object, float orth_size) const {
  return GetPositionToFocusOnRestricted(object.transform.Position(), orth_size);
}

Vec3 IdleCameraControl::GetPositionToFocusOnRestricted(Vec3 point, float orth_size) const {
  // The soft bounds are used, since at a place beyond them the resistance would pull the camera
  // away after it arrives.
  return RestrictWithinBounds(PanBoundsSoft, GetPositionToFocusOn(point), orth_size);
}

Vec3 IdleCameraControl::GetCameraGroundPosition(Vec3 camera_position) const {
  return GroundPointSeenFrom(camera_position, cam->Placement().Forward()).value_or(camera_position);
}

bool IdleCameraControl::IsSamePosition(Vec3 camera_position, Vec3 point) const {
  // The limit is a squared distance: within 0.3 units on the ground counts as the same place.
  return (GetCameraGroundPosition(camera_position) - point).SqrLength() < 0.09f;
}

Vec3 IdleCameraControl::CalcCenter(const std::vector<Vec3>& points) const {
  Vec3 sum;
  for (const Vec3 point : points) sum += GetPositionToFocusOn(point);
  return sum / float(points.size());
}

}  // namespace game

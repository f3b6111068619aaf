/*
 * Turns a decor's margins and camera size into focus data. Whether the point comes from Position
 * or from a child, it ends in GetFocusData(Vec3), which scales the margins to the present screen
 * and shifts the point along the view's axes.
 */
#include "world/decor/decor_camera_viewport_settings.h"

#include "engine/device/screen.h"
#include "world/rendering/iso.h"

namespace game {

CameraFocusData DecorCameraViewportSettings::GetFocusData() const {
  return focusOnChild ? GetFocusDataForChild() : GetFocusData(Position);
}

CameraFocusData DecorCameraViewportSettings::GetFocusDataForChild() const {
  // Without a child the settings' own object is the base, and Position is still an offset.
  const SceneObject& base = Owner().ChildCount() > 0 ? Owner().Child(0) : Owner();
  return GetFocusData(base.transform.Position() + Position);
}

CameraFocusData DecorCameraViewportSettings::GetFocusData(Vec3 point) const {
  return {CameraSize, GetCameraFocusPosition(point), GetScaledPadding()};
}

Vec3 DecorCameraViewportSettings::GetCameraFocusPosition(Vec3 point) const {
  return point + ToWorldAxes(GetRelativeOffset(GetScaledPadding()));
}

CameraFocusData::Padding DecorCameraViewportSettings::GetScaledPadding() const {
  const Vec2 screen = Screen::Get().Size();
  // CameraSize is half the view's height: size 2 on a 1920 by 1080 screen gives about 3.56, and a
  // right margin of 0.5 is then 1.78 world units.
  const float half_width = CameraSize * screen.x / screen.y;
  return {PaddingLeft * half_width, PaddingRight * half_width, PaddingTop * half_width, PaddingBottom * half_width};
}

Vec2 DecorCameraViewportSettings::GetRelativeOffset(CameraFocusData::Padding scaled) {
  return {(scaled.right - scaled.left) / 2, (scaled.bottom - scaled.top) / 2};
}

Vec3 DecorCameraViewportSettings::ToWorldAxes(Vec2 relative) {
  return Quat::FromEuler(Iso::VIEW_ANGLES) * Vec3(relative);
}

}  // namespace game

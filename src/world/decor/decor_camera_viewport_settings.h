// DecorCameraViewportSettings says how the camera frames a piece of decor while the player chooses it.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "world/camera/camera_focus_data.h"

namespace game {

class DecorCameraViewportSettings final : public Component {
 public:
  static constexpr const char* NAME = "decor_viewport";
  static void Fields(auto& field) {
    field("size", &DecorCameraViewportSettings::CameraSize);
    field("position", &DecorCameraViewportSettings::Position);
    field("focus_on_child", &DecorCameraViewportSettings::focusOnChild);
    field("padding_left", &DecorCameraViewportSettings::PaddingLeft);
    field("padding_right", &DecorCameraViewportSettings::PaddingRight);
    field("padding_top", &DecorCameraViewportSettings::PaddingTop);
    field("padding_bottom", &DecorCameraViewportSettings::PaddingBottom);
  }

  CameraFocusData GetFocusData() const;
  CameraFocusData GetFocusData(Vec3 point) const;
  // GetCameraFocusPosition returns where the camera looks so that the point lies in the middle of what the margins
  // leave.
  Vec3 GetCameraFocusPosition(Vec3 point) const;
  CameraFocusData::Padding GetScaledPadding() const;  // in world units, on the screen as it is now
  static Vec2 GetRelativeOffset(CameraFocusData::Padding scaled);
  static Vec3 ToWorldAxes(Vec2 relative);

  float CameraSize = 2;
  Vec3 Position;  // in the world, or from the first child
  bool focusOnChild = false;
  // Kept free of the decor; shares of half the view's width.
  float PaddingLeft = 0, PaddingRight = 0.5f, PaddingTop = 0.21f, PaddingBottom = 0.24f;

 private:
  CameraFocusData GetFocusDataForChild() const;
};

// Marks the frame with which an artist checks these settings.
class DecorCameraUIPreview final : public Component {
 public:
  static constexpr const char* NAME = "decor_viewport_preview";
  static void Fields(auto&) {}
};

}  // namespace game

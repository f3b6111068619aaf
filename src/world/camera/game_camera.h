// Two small helpers of the world's camera.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace game {

class GlobalAudioListenerGuard;

// Keeps its object at a fixed distance from the ground that it looks at, and the listener on that point.
class GameCamera final : public Component {
 public:
  static constexpr const char* NAME = "game_camera";
  static void Fields(auto& field) { field("ground_distance", &GameCamera::FixedGroundDistance); }

  static GlobalAudioListenerGuard& FindListener();

  void OnCreated() override;
  void LateUpdate() override;

  float FixedGroundDistance = 50;

 private:
  Ref<GlobalAudioListenerGuard> guard;
};

// CameraBlindAutoinit lies on a canvas that covers the world, and binds it to the world's camera.
class CameraBlindAutoinit final : public Component {
 public:
  static constexpr const char* NAME = "camera_blind";
  static void Fields(auto& field) { field("fallback_color", &CameraBlindAutoinit::fallback_color); }

  void OnCreated() override;

  Color fallback_color;  // of what the canvas leaves free
};

}  // namespace game

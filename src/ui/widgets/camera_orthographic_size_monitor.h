// CameraOrthographicSizeMonitor fits the windows' camera to the screen: wide screens keep the reference height, narrow
// ones the reference width.
#pragma once

#include <cstdint>

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"

namespace engine {
class Camera;
}

namespace game {

class CameraOrthographicSizeMonitor final : public Component {
 public:
  static constexpr const char* NAME = "size_monitor";
  static void Fields(auto&) {}

  float GetScaleFactor() const;  // the camera's size by that on the reference screen

  std::int32_t TARGET_WIDTH = 1334;
  std::int32_t TARGET_HEIGHT = 750;
  std::int32_t PIXELS_PER_UNIT = 76;

  void OnCreated() override;
  void Update() override;

 private:
  float TargetAspect() const { return float(TARGET_WIDTH) / float(TARGET_HEIGHT); }
  float CalcCameraTargetSize(float aspect) const;

  Ref<Camera> cam;
  float prev_aspect = 0;
};

}  // namespace game

// DeviceScreenChangeMonitor tells when the screen's size or the device's orientation has changed. It looks twice a
// second of real time; the news comes with the next frame, size before orientation.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/base/engine_ns.h"
#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace game {

enum class DeviceOrientation : std::int32_t {
  Unknown,
  Portrait,
  PortraitUpsideDown,
  LandscapeLeft,
  LandscapeRight,
  FaceUp,
  FaceDown
};

class DeviceScreenChangeMonitor : public Component {
 public:
  static constexpr const char* NAME = "screen_monitor";
  static void Fields(auto&) {}

  void Start() override;
  void Update() override;

  std::function<void(Vec2)> OnResolutionChange;
  std::function<void(DeviceOrientation)> OnOrientationChange;
  std::function<void()> OnAnyChange;
  float CHECK_DELAY = 0.5f;
  float MIN_RESOLUTION_DIFF_PX = 1;

  // `read_resolution` and `read_orientation` ask the device; a desktop's screen is always landscape.
  std::function<Vec2()> read_resolution;
  std::function<DeviceOrientation()> read_orientation;

 private:
  void Announce();

  Vec2 current_resolution;
  DeviceOrientation current_orientation = DeviceOrientation::Unknown;
  double last_check_time = 0;
  bool resolution_is_news = false, orientation_is_news = false;
};

}  // namespace game

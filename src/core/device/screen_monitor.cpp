/*
 * Polls the screen's size and orientation at an interval, remembers what changed in two flags, and
 * calls the listeners at the start of the following Update. Start takes the first values silently,
 * so only later changes are news.
 */
#include "core/device/screen_monitor.h"

#include <cmath>

#include "engine/base/engine_ns.h"
#include "engine/device/screen.h"
#include "engine/scene/scene.h"

namespace game {

void DeviceScreenChangeMonitor::Start() {
  // Readers that were set before Start are kept.
  if (!read_resolution) read_resolution = [] { return Screen::Get().Size(); };
  if (!read_orientation) read_orientation = [] { return DeviceOrientation::LandscapeLeft; };
  current_resolution = read_resolution();
  current_orientation = read_orientation();
}

void DeviceScreenChangeMonitor::Update() {
  Announce();
  const double now = Scenes::Get().clock.real_time;
  if (now - last_check_time < CHECK_DELAY) return;
  last_check_time = now;

  const Vec2 size = read_resolution();
  // The comparison is with the last accepted size, so small steps add up: with a limit of 1, two
  // steps of 0.6 pixels count as a change.
  if (std::fabs(size.x - current_resolution.x) >= MIN_RESOLUTION_DIFF_PX ||
      std::fabs(size.y - current_resolution.y) >= MIN_RESOLUTION_DIFF_PX) {
    current_resolution = size;
    resolution_is_news = true;
  }
  const DeviceOrientation orientation = read_orientation();
  // This relies on FaceUp and FaceDown being last in the enum. A device lying flat keeps its
  // former orientation.
  const bool is_flat = orientation == DeviceOrientation::Unknown || orientation >= DeviceOrientation::FaceUp;
  if (!is_flat && orientation != current_orientation) {
    current_orientation = orientation;
    orientation_is_news = true;
  }
}

void DeviceScreenChangeMonitor::Announce() {
  // The flag is cleared before the calls, so a listener that throws doesn't get the same news
  // again.
  if (std::exchange(resolution_is_news, false)) {
    if (OnResolutionChange) OnResolutionChange(current_resolution);
    if (OnAnyChange) OnAnyChange();
  }
  if (std::exchange(orientation_is_news, false)) {
    if (OnOrientationChange) OnOrientationChange(current_orientation);
    if (OnAnyChange) OnAnyChange();
  }
}

}  // namespace game

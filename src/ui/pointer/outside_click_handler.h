// OutsideClickHandler tells of taps that begin beside its object, so that a popup can close. Taps on the tint belong to
// the window above it and don't count.
#pragma once

#include <functional>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/input/event_system.h"

namespace game {

class OutsideClickHandler final : public Component {
 public:
  static constexpr const char* NAME = "outside_click";
  static void Fields(auto&) {}

  void Update() override;

  std::function<void()> OnClickOutside;

 private:
  bool IsOutside(Vec2 touch);

  std::vector<PointerHit> raycast_results;
  bool touch_began_outside = false;
};

}  // namespace game

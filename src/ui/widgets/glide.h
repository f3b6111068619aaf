// Glide is the one tween by which a bar or a number of a widget moves. It calls nothing once the widget is gone.
#pragma once

#include <functional>

#include "engine/base/easing.h"
#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"

namespace game {

class Glide {
 public:
  Glide() = default;
  Glide(const Glide&) {}  // the copy of a widget stands still

  // `Start` completes the glide before. The step gets the eased share of the way.
  void Start(Component& widget, float seconds, Easing easing, std::function<void(float)> step,
             std::function<void()> then);
  void Complete();  // its last step and its end, at once
  bool IsRunning() const { return tween != 0; }

 private:
  int tween = 0;
};

}  // namespace game

// BlendingGuide is an eased timer that begins when it is made: camera blends follow it.
#pragma once

#include <functional>
#include <utility>

#include "engine/base/easing.h"
#include "engine/base/engine_ns.h"
#include "engine/base/math.h"

namespace game {

class BlendingGuide {
 public:
  explicit BlendingGuide(std::function<float()> get_time) : GetTime(std::move(get_time)), birth(GetTime()) {}

  float GetLifetime() const { return GetTime() - birth; }
  bool IsComplete() const { return GetLifetime() > transition_duration; }
  float GetT() const {
    return Ease(easing, transition_duration > 0 ? Clamp01(GetLifetime() / transition_duration) : 1);
  }

  std::function<float()> GetTime;
  float birth;
  float transition_duration = 0;  // seconds
  Easing easing = Easing::QuadraticEaseOut;
};

}  // namespace game

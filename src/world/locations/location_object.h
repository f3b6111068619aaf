// What stands in a location and can be in one of several states: broken, cleared, restored.
#pragma once

#include <cstdint>

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"

namespace game {

class LocationObject : public Component {
 public:
  static constexpr const char* kName = "location_object";
  static void Fields(auto&) {}

  void SetState(std::int32_t /*state*/, bool /*enabled*/) {}  // stub: shows what belongs to the state
};

// One that plays an animation when it appears.
class AnimatedLocationObject : public Component {
 public:
  static constexpr const char* kName = "animated_location_object";
  static void Fields(auto&) {}

  void Spawn(bool /*light*/) {}  // stub: appears, with all its effects or lightly
};

// Puts it into the state with its animation, and keeps that in the save.
void SwitchAnimatedState(LocationObject& object, std::int32_t new_state);

}  // namespace game

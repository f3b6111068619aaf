// InputSimulation touches the screen for the test bot, one gesture at a time. The touches go in where the device's own
// do, so they reach what a player would reach.
#pragma once

#include <cstdint>
#include <memory>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/scene_object.h"

namespace game {

class UIM3;

// IInputDriver makes the gestures. Each answers whether it was made; the id is its number.
class IInputDriver {
 public:
  virtual ~IInputDriver() = default;

  // Offsets are pixels to the right and down.
  virtual Task<bool> Tap(std::int32_t id, const SceneObject& cmp, std::int32_t x_offset, std::int32_t y_offset) = 0;
  virtual Task<bool> Swipe(std::int32_t id, const SceneObject& c1, const SceneObject& c2) = 0;
  virtual Task<bool> FollowHint(std::int32_t id, Ref<UIM3> ui) = 0;
};

class InputSimulation {
 public:
  InputSimulation();

  // A gesture answers false, without a touch, if its object is gone or hidden when its turn comes.
  Task<bool> Tap(Ref<SceneObject> cmp, std::int32_t x_offset, std::int32_t y_offset);
  Task<bool> Merge(Ref<SceneObject> c1, Ref<SceneObject> c2);  // a swipe; hidden ends will do
  Task<bool> FollowHint(Ref<UIM3> ui);

 private:
  std::int32_t ids = 0;
  bool busy = false;
  std::unique_ptr<IInputDriver> driver;
};

}  // namespace game

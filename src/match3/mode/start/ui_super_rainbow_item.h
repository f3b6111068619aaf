// The slot of the super rainbow, which the battle pass promises and time charges.
#pragma once

#include <functional>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

class M3IConfRepo;

class UISuperRainbowItem {
 public:
  // stub: the charges, the time until the next one, and the way to the battle pass
  UISuperRainbowItem(SceneObject& slot, const M3IConfRepo&, std::function<void()> /*on_close*/,
                     bool /*is_bonus_level*/) {
    slot.SetActive(false);
  }
  void Clean() {}  // stub: the same
};

}  // namespace game

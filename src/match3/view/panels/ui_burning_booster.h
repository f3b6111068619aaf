// The short show of a burning booster that is granted on the board: it flares up, and flies to its place in the panel.
#pragma once

#include <cstdint>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "records/shared/shared.h"
#include "script/runtime/behavior_tree.h"

namespace game {

class VFX;
struct M3ConfBooster;

class UIBurningBooster {
 public:
  static void Open(VFX& vfx, const M3ConfBooster& conf, std::uint32_t amount);  // removes the effect in the end
};

// BurningBoosterTweenNode ends at once where no window has a place for the booster.
class BurningBoosterTweenNode final : public BehaviorTreeTerminalNode {
 public:
  static constexpr float FlightTweenDuration = 0.7f;

  BurningBoosterTweenNode(SceneObject& slot, std::uint32_t booster_id);

  void init() override;
  BHS execute() override;

 private:
  Ref<SceneObject> slot;
  ItemAmount reward;
  float timer = 0;
  Vec3 src_pos, dst_pos;
};

}  // namespace game

// FlightCubicBezierNode flies a slot to its reward's target in a swing, and destroys it there.
#pragma once

#include "script/runtime/behavior_tree.h"
#include "ui/rewards/flight_destination.h"

namespace game {

class FlightCubicBezierNode final : public BehaviorTreeTerminalNode {
 public:
  // FlightCubicBezierNode without a target takes what the open windows offer.
  FlightCubicBezierNode(SceneObject& slot, const ItemAmount& reward, IRewardsFlightTarget* target, float delay,
                        float duration)
      : slot(&slot), reward(reward), target(target), delay(delay), duration(duration) {}

  void init() override;
  BHS execute() override;
  void deinit() override;

 private:
  Vec3 DefaultPosition() const;

  Ref<SceneObject> slot;
  ItemAmount reward;
  FlightDestination target;
  float delay, duration;
  float timer = 0;
  Vec3 src_pos, midle_pos1, midle_pos2, dst_pos;
};

}  // namespace game

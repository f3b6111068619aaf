// FlightDestination holds the target of a flying reward, which may go while the reward is on its way.
#pragma once

#include "ui/place.h"
#include "ui/rewards/rewards_flight_target.h"

namespace game {

class FlightDestination {
 public:
  static constexpr float DEPTH = -50;  // at which rewards fly: before all windows

  FlightDestination() = default;
  explicit FlightDestination(IRewardsFlightTarget* target)
      : target_(target),
        place(target ? target->GetRewardTransform() : nullptr),
        component(dynamic_cast<Component*>(target)) {}

  bool IsSet() const { return target_ != nullptr; }
  explicit operator bool() const { return target_ && place && !component.IsGone(); }
  IRewardsFlightTarget* operator->() const { return target_; }
  IRewardsFlightTarget* Get() const { return target_; }
  SceneObject& Place() const { return *place; }

 private:
  IRewardsFlightTarget* target_ = nullptr;
  Ref<SceneObject> place;
  Ref<Component> component;
};

}  // namespace game

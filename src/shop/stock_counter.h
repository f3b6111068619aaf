// Shows how many of an item the player has, and follows every change.
#pragma once

#include <cstdint>

#include "engine/base/task.h"
#include "ui/rewards/rewards_flight_target.h"
#include "ui/widgets/animated_counter_label.h"

namespace game {

class AnimatedStockCounterLabel final : public AnimatedAutoCounterLabel {
 public:
  static AnimatedStockCounterLabel& Setup(SceneObject& label, std::uint32_t item);
  // The plate with the player's coins; its plus leads to the bank.
  static AnimatedStockCounterLabel& SetupDefaultMoneyCounter(SceneObject& plate, bool with_plus = true);

  // Shows within this time what was not yet shown.
  static Task<void> CountUp(Ref<AnimatedStockCounterLabel> counter, float seconds);

  double GetValue() const override;

  std::uint32_t item = 0;
  std::int64_t offset = 0;  // below 0: not yet shown
};

// Holds back what is on its way to a counter until its icon lands.
class RewardsFlightTargetStockCounter final : public Component, public IRewardsFlightTarget {
 public:
  static RewardsFlightTargetStockCounter& Setup(SceneObject& icon, AnimatedStockCounterLabel& counter);

  SceneObject* GetRewardTransform() override { return &Owner(); }
  void OnRewardFlightStart(const ItemAmount& reward) override;
  void OnRewardFlightComplete(const ItemAmount& reward, SceneObject* flight_icon,
                              std::function<void()> on_done) override;

  Ref<AnimatedStockCounterLabel> counter;
};

}  // namespace game

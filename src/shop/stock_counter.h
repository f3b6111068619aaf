// Shows how many of an item the player has, and follows every change.
#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "engine/base/task.h"
#include "records/progression/stock_enums.h"
#include "ui/place.h"
#include "ui/rewards/rewards_flight_target.h"
#include "ui/widgets/animated_counter_label.h"

namespace game {

class IInventory;
class UIWindowBase;

class AnimatedStockCounterLabel final : public AnimatedAutoCounterLabel {
 public:
  // Shows within this time what was not yet shown.
  static Task<void> CountUp(Ref<AnimatedStockCounterLabel> counter, float seconds);

  double GetValue() const override;

  const IInventory* inventory = nullptr;
  std::uint32_t stock_id = 0;
  std::int64_t offset = 0;  // below 0: not yet shown
};

// Holds back what is on its way to a counter until its icon lands.
class RewardsFlightTargetStockCounter final : public Component, public IRewardsFlightTarget {
 public:
  static RewardsFlightTargetStockCounter& Setup(Place icon, AnimatedStockCounterLabel& counter);

  SceneObject* GetRewardTransform() override { return &Owner(); }
  void OnRewardFlightStart(const ItemAmount& reward) override;
  void OnRewardFlightComplete(const ItemAmount& reward, SceneObject* flight_icon,
                              std::function<void()> on_done) override;

  Ref<AnimatedStockCounterLabel> counter;

 private:
  bool Counts(const ItemAmount& reward) const;
};

namespace UIExtensions {

// MakeStockCounter counts an item of the player's inventory, on an object that has a label.
AnimatedStockCounterLabel& MakeStockCounter(SceneObject& label, std::uint32_t stock_id);
AnimatedStockCounterLabel& MakeStockCounter(SceneObject& label, EnumStock stock_id);
AnimatedStockCounterLabel& MakeStockCounter(UIWindowBase& window, std::string_view path, std::uint32_t stock_id);
// The plate with the player's coins (widgets/money_counter). By default its plus leads to the bank and back.
AnimatedStockCounterLabel& SetupMoneyCounter(Place plate, std::function<void()> on_plus = {});
AnimatedStockCounterLabel& SetupDefaultMoneyCounter(UIWindowBase& window, SceneObject& plate);

}  // namespace UIExtensions

}  // namespace game

#include "shop/stock_counter.h"

#include <algorithm>

#include "common/g.h"
#include "common/object_tree.h"
#include "engine/base/numbers.h"
#include "engine/scene/scene.h"
#include "progression/inventory/inventory.h"
#include "shop/bank/ui_bank.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {

Task<void> AnimatedStockCounterLabel::CountUp(Ref<AnimatedStockCounterLabel> counter, float seconds) {
  const double from = counter ? double(counter->offset) : 0;
  for (float time = 0; counter && counter->offset < 0; co_await NextFrame{}) {
    time = std::min(time + Scenes::Get().clock.delta, seconds);
    counter->offset = ToInt64(from * (1 - double(time) / seconds));
  }
}

double AnimatedStockCounterLabel::GetValue() const {
  return double(inventory->GetTotalAmount(stock_id) + offset);
}

RewardsFlightTargetStockCounter& RewardsFlightTargetStockCounter::Setup(Place icon,
                                                                        AnimatedStockCounterLabel& counter) {
  auto& target = AddComponentOnce<RewardsFlightTargetStockCounter>(icon);
  target.counter = &counter;
  return target;
}

// Counts tells whether the reward changes the counter: dresses, for one, fly to the stars, too.
bool RewardsFlightTargetStockCounter::Counts(const ItemAmount& reward) const {
  const bool is_money = reward.proto_id == std::uint32_t(EnumStock::MONEY_PAID);
  return counter && counter->stock_id == (is_money ? std::uint32_t(EnumStock::MONEY) : reward.proto_id);
}

void RewardsFlightTargetStockCounter::OnRewardFlightStart(const ItemAmount& reward) {
  if (!Counts(reward)) return;
  counter->offset = -reward.amount;
  counter->RefreshValue();
}

void RewardsFlightTargetStockCounter::OnRewardFlightComplete(const ItemAmount& reward, SceneObject*,
                                                             std::function<void()> on_done) {
  if (!IsGone() && Counts(reward)) counter->offset = 0;
  if (on_done) on_done();
}

namespace UIExtensions {

AnimatedStockCounterLabel& MakeStockCounter(SceneObject& label, std::uint32_t stock_id) {
  auto& counter = AddComponentOnce<AnimatedStockCounterLabel>(label);
  counter.stock_id = stock_id;
  counter.inventory = G::self->player_inventory.Get();
  counter.RefreshValue();
  return counter;
}

AnimatedStockCounterLabel& MakeStockCounter(SceneObject& label, EnumStock stock_id) {
  return MakeStockCounter(label, std::uint32_t(stock_id));
}

AnimatedStockCounterLabel& MakeStockCounter(UIWindowBase& window, std::string_view path, std::uint32_t stock_id) {
  return MakeStockCounter(window.Part(path), stock_id);
}

AnimatedStockCounterLabel& SetupMoneyCounter(Place plate, std::function<void()> on_plus) {
  if (const Place plus = plate.Find("plus"); plus && on_plus) plus.OnQuietPress(std::move(on_plus));
  return MakeStockCounter(plate["text_counter"], EnumStock::MONEY);
}

AnimatedStockCounterLabel& SetupDefaultMoneyCounter(UIWindowBase& window, SceneObject& plate) {
  const WindowClass* bank = &UIBank::ResolveType();
  return SetupMoneyCounter(plate, [window = Ref(&window), bank] { YieldTempTo(*window, *bank); });
}

}  // namespace UIExtensions

}  // namespace game

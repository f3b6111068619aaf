#include "shop/stock_counter.h"

#include <algorithm>

#include "common/g.h"
#include "common/object_tree.h"
#include "engine/base/numbers.h"
#include "engine/scene/scene.h"
#include "progression/inventory/inventory.h"
#include "shop/ui_bank.h"
#include "ui/ui.h"

namespace game {

AnimatedStockCounterLabel& AnimatedStockCounterLabel::Setup(SceneObject& label, std::uint32_t item) {
  auto& counter = label.GetOrAdd<AnimatedStockCounterLabel>();
  counter.item = item;
  counter.RefreshValue();
  return counter;
}

AnimatedStockCounterLabel& AnimatedStockCounterLabel::SetupDefaultMoneyCounter(SceneObject& plate, bool with_plus) {
  if (SceneObject* plus = FindChild(plate, "plus")) {
    plus->SetActive(with_plus);
    UI::MakeButton(*plus, [] { UIBank::Open({}, {}, EnumWndType::None); });
  }
  return Setup(GetChild(plate, "text_counter"), std::uint32_t(EnumStock::MONEY));
}

Task<void> AnimatedStockCounterLabel::CountUp(Ref<AnimatedStockCounterLabel> counter, float seconds) {
  const double from = counter ? double(counter->offset) : 0;
  for (float time = 0; counter && counter->offset < 0; co_await NextFrame{}) {
    time = std::min(time + Scenes::Get().clock.delta, seconds);
    counter->offset = ToInt64(from * (1 - double(time) / seconds));
  }
}

double AnimatedStockCounterLabel::GetValue() const {
  return double(G::self->player_inventory->GetTotalAmount(item) + offset);
}

RewardsFlightTargetStockCounter& RewardsFlightTargetStockCounter::Setup(SceneObject& icon,
                                                                        AnimatedStockCounterLabel& counter) {
  auto& target = AddComponentOnce<RewardsFlightTargetStockCounter>(icon);
  target.counter = &counter;
  return target;
}

void RewardsFlightTargetStockCounter::OnRewardFlightStart(const ItemAmount& reward) {
  if (!counter) return;
  counter->offset = -reward.amount;
  counter->RefreshValue();
}

void RewardsFlightTargetStockCounter::OnRewardFlightComplete(const ItemAmount&, SceneObject*,
                                                             std::function<void()> on_done) {
  if (!IsGone() && counter) counter->offset = 0;
  if (on_done) on_done();
}

}  // namespace game

/*
 * Presents the leftovers of a finished event as the price of a box. SafeStart puts the converted
 * amounts on the counters, OpenBox sends them off as flying icons while the box opens, and Collect
 * lets the rewards fly on. Both item lists must be filled before the window starts.
 */
#include "events/rewards/ui_gvnt_final_converted_reward.h"

#include <algorithm>
#include <utility>

#include "events/families/gvnt_growing_plants.h"
#include "shop/stock_counter.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/coins_flight_animation.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"
#include "ui/windows/ui_idle_hud_base.h"

namespace game {
namespace {

constexpr const char* COUNTERS = "ui_safe_area/top_panel_anchor/top_panel_anim/pivot";

// A resource that is not in the list counts as 0, so its counter gains nothing.
std::int64_t GetAmount(const SettledItems& items, std::uint32_t id) {
  const auto found = std::ranges::find(items, id, &ItemAmount::proto_id);
  return found == items.end() ? 0 : found->amount;
}

}  // namespace

void UIGvntFinalConvertedReward::SafeStart() {
  UIGvntBox::SafeStart();
  SetMessage(base_gvnt->texts.final_converted_reward_text());
  // UIGvntBox::OpenBox fires this trigger, so it has to be set before the first tap.
  open_reward_trigger = "reward_03";
  SetupCounters();
  ShowRewards(rewards);
}

void UIGvntFinalConvertedReward::SetupCounters() {
  const Place counters = Part(COUNTERS);
  counters.Show();
  // A garden event uses both containers and returns here. The others use the seed container at
  // most.
  if (const auto* const garden = dynamic_cast<const GvntGrowingPlantsBase*>(base_gvnt)) {
    seeds_counter =
        &SetupCounter("seed_counter_container/seed_counter/plate", std::uint32_t(garden->GetSeedResource()));
    flowers_counter =
        &SetupCounter("flower_counter_container/flower_counter/plate", std::uint32_t(garden->GetPlantResource()));
    return;
  }
  counters["flower_counter_container"].Hide();
  if (const auto* const collecting = dynamic_cast<const IGvntWithCollectionCurrency*>(base_gvnt))
    currency_counter = &SetupCounter("seed_counter_container/seed_counter/plate", collecting->GetCollectionCurrency());
  else
    counters["seed_counter_container"].Hide();  // levels have paid in boxes
}

// The counter begins with the amount from before the conversion.
AnimatedStockCounterLabel& UIGvntFinalConvertedReward::SetupCounter(const char* path, std::uint32_t resource) {
  const Place plate = Part(COUNTERS)[path];
  plate["icon"].Draw(UIRewardUtils::GetIcon(resource, true), SpriteFit::PreserveHeight);
  auto& counter = UIExtensions::MakeStockCounter(plate["text_counter"], resource);
  // With 40 seeds converted, the offset grows by 40 and the plate is shown. With none it stays
  // hidden, unless there was an offset before.
  counter.offset += GetAmount(converted, resource);
  plate.Show(counter.offset > 0);
  return counter;
}

// Unlike the base, this lands the box without opening it, so the icons' flight in OpenBox waits
// for a tap of its own.
void UIGvntFinalConvertedReward::Arrive() {
  StopFlight();
  animator->Play(UIAppearAnimations::StateOpened);
}

void UIGvntFinalConvertedReward::OpenBox() {
  const auto fly = [this](const Ref<AnimatedStockCounterLabel>& counter, const char* icon) {
    // Taking the offset away drops the counter to the real stock, and a second call would find 0
    // and send nothing.
    if (!counter || std::exchange(counter->offset, 0) <= 0) return;
    auto& flight = Part(icon).As<CoinsFlightAnimation>();
    flight.CoinPrefab = CoinsFlightAnimation::GetVfxByStockItem(counter->stock_id);
    flight.FireAndForget();
  };
  fly(flowers_counter, "flower_icon");
  fly(seeds_counter, "seed_icon");
  // Seeds and currency can share an icon because SetupCounters sets just one of the two counters.
  fly(currency_counter, "seed_icon");
  UIGvntBox::OpenBox();
}

void UIGvntFinalConvertedReward::Collect() {
  CloseWithFlightAndCards(rewards, "close_reward", {});
}

void UIGvntFinalConvertedReward::OnClose() {
  UIGvntBox::OnClose();
  UIIdleHudBase::Show();
}

}  // namespace game

// A live event adds these parts to the victory window.
#include "common/g.h"
#include "common/object_tree.h"
#include "events/families/currency_offers.h"
#include "events/gvnt_hub.h"
#include "match3/mode/result/ui_m3_victory.h"
#include "match3/session/game_session.h"
#include "progression/inventory/inventory.h"
#include "records/progression/items.h"
#include "save/configs.h"
#include "shop/offers.h"
#include "shop/offers/kinds/bonus_offers.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

constexpr const char *SEEDS = "ui_safe_area/top_panel_anchor/top_panel_anim/pivot/seed_counter_container",
                     *WON_SEEDS = "counters_conteiner/seed_counter_anchor";

}  // namespace

void UIM3SimpleVictorySummary::SetupGvntCurrency() {
  const Place container = FindPart(SEEDS);
  if (!container) return;
  const Place plate = container["seed_counter/plate"], won = Part(WON_SEEDS);
  // Both parts are hidden before an event is looked for, so a return further down leaves the
  // window without them.
  container.Hide();
  won.Hide();
  seeds_flight_animation = plate->Get<CoinsFlightAnimation>();
  const Place second = plate["seedx2"];
  seeds2_flight_animation = second->Get<CoinsFlightAnimation>();
  // There is a place for one event. One that the level has brought nothing leaves it to another.
  const auto events = game->AllLastAttached<IGvntCollectingCurrency>();
  const auto has_won = [](const auto* event) { return event->GetClaimedCurrencyAmount() != 0; };
  const auto winner = std::ranges::find_if(events, has_won);
  // The first event that has claimed something is taken, else the first in the list, and null when
  // the list is empty. Claims of 0, 5 and 7 choose the second event; 0 and 0 choose the first.
  const auto* collecting = winner != events.end() ? *winner : events.empty() ? nullptr : events.front();
  // An update may have removed what it collects.
  if (collecting && !G::self->conf->Find<ProtoItem>(collecting->GetCollectionCurrency())) collecting = nullptr;
  if (!collecting) return;
  earned_seeds = collecting->GetClaimedCurrencyAmount();
  // The player may have yet to meet the event.
  if (earned_seeds == 0 && !GvntExtensions::IsReadyForM3(dynamic_cast<const GvntBase&>(*collecting))) return;
  plate.Show();
  container.Show();

  const std::uint32_t currency = collecting->GetCollectionCurrency();
  const std::string icon = UIRewardUtils::GetIcon(IInventory::MakeItem(currency, 1), true);
  const auto show_icon = [&](Place object) { object.Draw(icon, SpriteFit::PreserveHeight); };
  show_icon(plate["seed_icon"]);
  show_icon(second);
  seeds = &UIExtensions::MakeStockCounter(plate["text_counter"], currency);
  // The offset keeps the won amount out of the displayed stock: with 120 in stock, 20 of them just
  // won, the counter begins at 100. RefreshValue has to follow, as the counter was made before the
  // offset was set.
  seeds->offset = -earned_seeds;
  seeds->RefreshValue();
  gvnt_x_multiply_active_offer = FindCurrencyOffer(*collecting);
  if (earned_seeds > 0) {
    show_icon(won["seed_counter_anim/seed_counter"]);
    show_icon(won["seed_counter_anim/seedx2"]);
    won.Show();
    seeds_counter = &won["seed_counter_anim/text_counter"]->GetOrAdd<AnimatedCounterLabel>();
    seeds_counter->SetValueNow(0);
    seeds_counter->SetValue(double(earned_seeds));
  }
  for (const Ref<CoinsFlightAnimation>& flight : {seeds_flight_animation, seeds2_flight_animation})
    if (flight) flight->CoinPrefab = CoinsFlightAnimation::GetVfxByStockItem(currency);
}

// The second burst stands for what an offer adds.
void UIM3SimpleVictorySummary::FlyOtherRewards() {
  // SetupGvntCurrency takes the flights from the window before it knows whether there is an event,
  // so having a flight proves nothing. The amount decides: it stays 0 when no event was found.
  if (earned_seeds <= 0) return;
  if (seeds_flight_animation) seeds_flight_animation->FireAndForget();
  if (!gvnt_x_multiply_active_offer) return;
  // The flight is a parameter and not a capture: the lambda is a temporary that is gone after this
  // statement, while a parameter lives on in the coroutine's frame. It is tested after the wait
  // because the window may close in that tenth of a second.
  StartRoutine([](Ref<CoinsFlightAnimation> flight) -> Task<void> {
    co_await Seconds{0.1f};
    if (flight) flight->FireAndForget();
  }(seeds2_flight_animation));
}

}  // namespace game

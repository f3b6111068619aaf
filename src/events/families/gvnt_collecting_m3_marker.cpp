/*
 * Runs the markers on a match-3 board and turns the collected ones into the event's currency.
 * OnLevelStart builds the generator and the collector and subscribes them to the board,
 * OnLevelFinished claims the count, and every way out of a level drops the whole set through
 * LeaveBoard. The currency buys decor during the event, and what is left is converted to money
 * among the final rewards.
 */
#include "events/families/gvnt_collecting_m3_marker.h"

#include <utility>

#include "analytics/game_analytics.h"
#include "events/families/currency_offers.h"
#include "events/families/decor_shop_event.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "progression/inventory/inventory.h"
#include "records/analytics/live_event_events.h"
#include "records/progression/items.h"
#include "save/configs.h"

namespace game {

// Levels

void GvntCollectingM3MarkerBase::OnLevelStart() {
  last_seeds = 0;
  on_board.emplace(OnBoard{
      {*m3, config.currency_generation_probabilities, config.m3_marker_type}, {*m3, config.m3_marker_type}, {}});
  // These references are taken after emplace because the temporary OnBoard is moved into the
  // optional. The handlers below keep using the objects in there, so those must stay in place
  // while the subscriptions live.
  GvntM3MarkerGenerator& generator = on_board->generator;
  GvntM3MarkerCollector& collector = on_board->collector;
  on_board->handlers.push_back(m3->OnDamage.Subscribe(
      [&](M3Chip* chip, M3DamageType damage, std::uint32_t) { collector.TryCollect(*chip, damage); }));
  on_board->handlers.push_back(m3->OnReplace.Subscribe(
      [&](const M3Sim::Replacement& replacement, bool, std::uint32_t) { collector.TryCollect(replacement); }));
  on_board->handlers.push_back(
      m3->OnSpawnNew.Subscribe([&](M3Chip* chip, M3SourceSpawn source) { generator.GenerateForChip(*chip, source); }));
}

void GvntCollectingM3MarkerBase::OnLevelFinished() {
  // Claiming comes first, since LeaveBoard destroys the collector and its count with it.
  TryClaimCollectedCurrency();
  LeaveBoard();
}

// DetachFromM3 leaves the board also when the event has ended meanwhile and hears no more of the level.
void GvntCollectingM3MarkerBase::DetachFromM3(M3Sim* board) {
  // The subscriptions are dropped before the base class lets go of the board. After a finished or
  // lost level on_board is already empty, and resetting it again does nothing.
  LeaveBoard();
  GvntBase::DetachFromM3(board);
}

bool GvntCollectingM3MarkerBase::TryClaimCollectedCurrency() {
  // A zero also covers the case without a board, which makes the uses of on_board below valid.
  if (GetPotentialCurrencyAmount() == 0) return false;
  last_seeds = on_board->collector.GetAmount() * GetCurrencyMultiplier(*this, hub);
  GameAnalytics::EventBegin(GameAnalytics::MakeEventGvnt<EventGvntInitialCurrencyClaimed>(*this));
  hub.inventory->Add(config.collection_currency, last_seeds);
  // With the collector emptied, a repeated claim finds 0 and pays nothing.
  on_board->collector.RemoveAll();
  GameAnalytics::EventCommit();
  // Wins add up until they are displayed: 7 markers under a doubling offer give 14, and 5 more
  // without it make 19 here, while last_seeds is 5.
  claimed_seeds_num += last_seeds;
  return true;
}

// This is the raw count of markers; the multiplier comes in only when they are claimed.
std::int64_t GvntCollectingM3MarkerBase::GetPotentialCurrencyAmount() const {
  return on_board ? on_board->collector.GetAmount() : 0;
}

std::int64_t GvntCollectingM3MarkerBase::ClaimPendingDisplayedScore() {
  last_seeds = 0;
  return std::exchange(claimed_seeds_num, 0);
}

// Decor shop

bool GvntCollectingM3MarkerBase::HasNewDecor() const {
  return GvntDecorShop::HasNewDecor(*this, *this, {&ProtoFestiveDecor::TABLE});
}

// HasPendingReward also counts a piece that was won elsewhere.
bool GvntCollectingM3MarkerBase::HasPendingReward() const {
  return progress().ReachesNextReward();
}

const ItemTypes& GvntCollectingM3MarkerBase::GetShopItemTypes() const {
  return GvntDecorShop::HOUSE_ITEM_TYPES;
}

// True as soon as one piece of festive decor is neither owned nor too expensive, at which point
// the walk stops. Currency that can't buy any such piece doesn't count as something to spend.
bool GvntCollectingM3MarkerBase::HasResourcesToSpend() const {
  bool can_buy = false;
  const auto look = [&](std::int32_t, std::uint32_t id, std::uint32_t, std::int64_t cost) {
    can_buy |= !hub.inventory->Has(id, 1) && hub.inventory->Has(config.collection_currency, cost);
    return !can_buy;
  };
  GvntExtensions::ForeachCards(hub.configs->Get<ConfGvntDecorShop>(config.rewards), *hub.configs, look, 0,
                               {&ProtoFestiveDecor::TABLE});
  return can_buy;
}

bool GvntCollectingM3MarkerBase::TryGetFinalRewards(SettledItems& rewards, SettledItems& converted) {
  // The result of the base call is ignored because the list decides: money alone is enough for
  // true, and so are the base class's rewards without any money.
  GvntBase::TryGetFinalRewards(rewards, converted);
  ConvertToMoney(hub, {{config.collection_currency, config.currency_to_money_k}}, rewards, converted);
  return !rewards.empty();
}

void GvntCollectingM3MarkerBase::TrackNewReward(std::uint32_t reward_id) {
  GvntDecorShop::TrackNewReward(*this, *this, reward_id);
}

void GvntCollectingM3MarkerBase::TrackAppliedReward(std::uint32_t reward_id) {
  GvntDecorShop::TrackAppliedReward(*this, *this, reward_id);
}

}  // namespace game

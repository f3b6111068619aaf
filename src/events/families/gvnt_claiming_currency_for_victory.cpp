/*
 * Pays a fixed amount of currency for a won level. DefinePotentialCurrencyAmount looks the amount
 * up when the level starts, and TryClaimPotentialCurrency multiplies it by a running offer and
 * adds it to the inventory when the level is finished. The paid amount is then kept until
 * ClaimPendingDisplayedScore hands it over for display. Shop questions and statistics are passed
 * on to GvntDecorShop.
 */
#include "events/families/gvnt_claiming_currency_for_victory.h"

#include <algorithm>
#include <utility>

#include "analytics/game_analytics.h"
#include "common/l.h"
#include "events/families/currency_offers.h"
#include "events/families/decor_shop_event.h"
#include "events/gvnt_hub.h"
#include "events/progress/gvnt_special_progress.h"
#include "match3/session/game_session.h"
#include "match3/sim/sim.h"
#include "progression/inventory/inventory.h"
#include "records/analytics/live_event_events.h"
#include "records/match3/levels.h"
#include "records/progression/items.h"

namespace game {

// A difficulty that the configuration doesn't list gives 0, like a level that doesn't count. The
// offer's multiplier isn't included.
std::uint32_t GvntClaimingCurrencyForVictoryBase::GetCurrencyAmountForDifficulty(const LevelSequence* sequence,
                                                                                 M3LevelOfDifficulty difficulty) const {
  if (!IsApplicableLevelSequence(sequence)) return 0;
  const auto& amounts = config.currency_amount_by_difficulty;
  const auto found = std::ranges::find(amounts, difficulty, &ConfGvntAmountByDifficultySpec::difficulty);
  return found == amounts.end() ? 0 : found->amount;
}

// Reads m3 without a check, so it may run only while a board is attached; the session, in
// contrast, may be absent.
void GvntClaimingCurrencyForVictoryBase::DefinePotentialCurrencyAmount() {
  const M3GameSession* const session = m3_meta ? m3_meta->current_game : nullptr;
  potential_currency_amount =
      GetCurrencyAmountForDifficulty(session ? session->GetLevelSequence() : nullptr, m3->conf_level.difficulty);
}

bool GvntClaimingCurrencyForVictoryBase::TryClaimPotentialCurrency() {
  if (potential_currency_amount == 0) return false;
  // The multiplier is read at the moment of the win: 30 becomes 60 if an offer runs then, even if
  // it started during the level.
  last_amount = potential_currency_amount * GetCurrencyMultiplier(*this, hub);
  GameAnalytics::EventBegin(GameAnalytics::MakeEventGvnt<EventGvntInitialCurrencyClaimed>(*this));
  hub.inventory->Add(GetCollectionCurrency(), last_amount);
  GameAnalytics::EventCommit();
  // Assigned, not added: a win replaces an amount that hasn't been displayed yet.
  claimed_currency_amount = last_amount;
  return true;
}

// Both conditions are needed: without a special shop, levels go on paying the ordinary currency
// even after the player has seen the completion.
std::uint32_t GvntClaimingCurrencyForVictoryBase::GetCollectionCurrency() const {
  const bool is_complete = GetSpecialShopId() != 0 && hub.special_progress->HasSeenComplete(*this);
  return std::uint32_t(is_complete ? config.special_collection_currency : config.collection_currency);
}

// Hands the amount over once: a second call returns 0 until another win is paid.
std::int64_t GvntClaimingCurrencyForVictoryBase::ClaimPendingDisplayedScore() {
  last_amount = 0;
  return std::exchange(claimed_currency_amount, 0);
}

std::string GvntClaimingCurrencyForVictoryBase::GetPotentialCurrencyLossText() const {
  return L::T("Ой, если сдашься, то не получишь сейчас");
}

// Computed from the given session, not from potential_currency_amount, and without the offer's
// multiplier.
std::int64_t GvntClaimingCurrencyForVictoryBase::GetGuaranteedCurrencyAmount(const M3GameSession& session) const {
  return GvntExtensions::HasMoreToWin(*this)
             ? GetCurrencyAmountForDifficulty(session.GetLevelSequence(), session.GetDifficulty())
             : 0;
}

// Looks only for festive decor, though the shop's item types also include avatars and dresses.
bool GvntClaimingCurrencyForVictoryBase::HasNewDecor() const {
  return GvntDecorShop::HasNewDecor(*this, *this, {&ProtoFestiveDecor::TABLE});
}

bool GvntClaimingCurrencyForVictoryBase::HasPendingReward() const {
  return progress().ReachesNextReward();
}

// Asks the separate progress of the special shop; HasPendingReward asks the event's own.
bool GvntClaimingCurrencyForVictoryBase::HasPendingSpecialReward() const {
  return hub.special_progress->GetProgress(*this).ReachesNextReward();
}

const ItemTypes& GvntClaimingCurrencyForVictoryBase::GetShopItemTypes() const {
  return GvntDecorShop::HOUSE_ITEM_TYPES;
}

void GvntClaimingCurrencyForVictoryBase::TrackNewReward(std::uint32_t reward_id) {
  GvntDecorShop::TrackNewReward(*this, *this, reward_id);
}

void GvntClaimingCurrencyForVictoryBase::TrackAppliedReward(std::uint32_t reward_id) {
  GvntDecorShop::TrackAppliedReward(*this, *this, reward_id);
}

}  // namespace game

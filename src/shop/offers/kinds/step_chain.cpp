/*
 * Gives out rewards step by step, with one counter in the player's limits as the whole progress. A
 * free step goes through ClaimReward, which raises the counter and adds the items; for a paid one
 * OnSuccessfulPurchase raises it and OnPurchase does the rest. Both ways meet in OnStepTaken,
 * which reports the step and ends the offer once CheckPurchases holds. The subclasses say which
 * counter is used, how many steps there are and which of them are free.
 */
#include "shop/offers/kinds/step_chain.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "progression/inventory/inventory.h"
#include "records/analytics/shop_events.h"
#include "shop/offers/core/offer_scheduler_periods.h"
#include "shop/offers/kinds/store_packs.h"

namespace game {

namespace {

// A step that costs nothing counts as a purchase all the same.
Poly<AnalyticsEvent> MakeFreePurchaseEvent(std::uint32_t offer_id) {
  return GameAnalytics::MakeSpecialOfferPurchaseEvent(offer_id, "", "");
}

}  // namespace

template <class Base>
std::uint32_t StepChain<Base>::GetLimitValue() const {
  // The count of steps taken is also the zero-based index of the present one: after two steps it
  // is 2, the third entry.
  return G::self->limits->TryGetValue(GetCounter());
}

template <class Base>
bool StepChain<Base>::CheckPurchases() const {
  return GetLimitValue() >= GetStepsCount();
}

template <class Base>
void StepChain<Base>::IncLimit() {
  G::self->limits->Inc(GetCounter(), this->GetTimeStamp());
}

template <class Base>
bool StepChain<Base>::ClaimReward() {
  // CheckPurchases comes first because TreasuryOf::GetFreeRewards uses the step as an index, and
  // the counter equals the number of steps once all are taken.
  const std::optional<ItemList> rewards = CheckPurchases() ? std::nullopt : GetFreeRewards(GetLimitValue());
  if (!rewards) return false;
  // The counter goes up before MakeClaimEvent reads it, so the event for the first step of
  // SpecialOfferTreasury carries 1, not 0.
  IncLimit();
  GameAnalytics::EventBegin(MakeClaimEvent());
  G::self->player_inventory->Add(Inventory::OpenBoosterBoxIfExists(*rewards, *G::self->conf));
  GameAnalytics::EventCommit();
  OnStepTaken();
  return true;
}

template <class Base>
void StepChain<Base>::OnStepTaken() {
  SendAnalyticsWithRewardOrder();
  if (CheckPurchases()) this->SetState(EnumSpecialOfferState::FinishedPurchased);
}

template <class Base>
bool StepChain<Base>::PurchaseIsRelevant(const Offer& pack) const {
  return StorePacks::Contains(this->GetPackOffers(), pack);
}

// An update may have shortened a chain below what the player has taken.
template <class Base>
bool StepChain<Base>::IsInteractive() const {
  return StorePacks::IsReady() && !this->GetPackOffers().empty() && !CheckPurchases();
}

template <class Base>
EnumSpecialOfferState StepChain<Base>::GetFinishedState() const {
  return CheckPurchases() ? EnumSpecialOfferState::FinishedPurchased : EnumSpecialOfferState::FinishedIgnored;
}

template <class Base>
void StepChain<Base>::OnFirstRun() {
  // A chain that runs again has to begin at its first step; with the old count CheckPurchases
  // could hold from the start.
  G::self->limits->Remove(GetCounter());
  this->ShowStartUIIfInteractive();
}

// Who has taken all steps sees the end in the window.
template <class Base>
void StepChain<Base>::OnFinish() {
  if (!CheckPurchases()) this->CloseWindow();
}

template <class Base>
void StepChain<Base>::OnPurchase(const PurchaseRequest&) {
  // The counter isn't touched here: OnSuccessfulPurchase has to raise it first, or the last step
  // wouldn't end the offer.
  OnStepTaken();
}

// The template bodies are in a .cpp, so a base has to be instantiated here; a new one fails to
// link without its line.
template class StepChain<SpecialOffer>;
template class StepChain<SpecialOfferForYou>;

// Treasuries

template <class Conf, class Base>
OfferList TreasuryOf<Conf, Base>::GetPackOffers() const {
  OfferList packs;
  // Steps without a pack and packs that don't resolve leave no gap, so a position in this list
  // isn't a step number: free, A, free, B gives A at 0 and B at 1.
  for (const ConfSPecialOfferTreasuryReward& step : this->sale_conf().rewards)
    if (OfferPtr pack = step.pack_ref.empty() ? nullptr : StorePacks::Resolve(step.pack_ref.front()))
      packs.push_back(std::move(pack));
  return packs;
}

// IsInteractive needs the packs of all steps that are left: nobody gets past one that can't be bought.
template <class Conf, class Base>
bool TreasuryOf<Conf, Base>::IsInteractive() const {
  const auto can_be_taken = [](const ConfSPecialOfferTreasuryReward& step) {
    return !step.free.empty() || step.pack_ref.empty() || StorePacks::Resolve(step.pack_ref.front());
  };
  return StepChain<Base>::IsInteractive() && std::ranges::all_of(GetRewards(), can_be_taken);
}

template <class Conf, class Base>
OfferPtr TreasuryOf<Conf, Base>::GetBillingOffer() const {
  const auto steps = GetRewards();
  return steps.empty() || steps.front().pack_ref.empty() ? nullptr
                                                         : StorePacks::Resolve(steps.front().pack_ref.front());
}

template <class Conf, class Base>
std::optional<ItemList> TreasuryOf<Conf, Base>::GetFreeRewards(std::size_t step) const {
  const ConfSPecialOfferTreasuryReward& reward = this->sale_conf().rewards[step];
  // Items in free make a step free even if it names a pack too. A step with neither counts as free
  // and gives an empty list, so it can't block the chain.
  return reward.free.empty() && !reward.pack_ref.empty() ? std::nullopt : std::optional(reward.free);
}

template <class Conf, class Base>
std::span<const ConfSPecialOfferTreasuryReward> TreasuryOf<Conf, Base>::GetRewards() const {
  const std::span<const ConfSPecialOfferTreasuryReward> steps = this->sale_conf().rewards;
  // The counter can exceed a shortened chain, and subspan past the end is undefined: with 5 taken
  // and 3 steps left in the configuration, the offset becomes 3 and the span is empty.
  return steps.subspan(std::min<std::size_t>(this->GetLimitValue(), steps.size()));
}

template <class Conf, class Base>
void TreasuryOf<Conf, Base>::SendAnalyticsWithRewardOrder() const {
  auto event = GameAnalytics::MakeSpecialOfferTreasuryNewRewardEvent(this->GetLimitValue(), this->conf->id);
  event.current_attempt = this->current_attempt;
  GameAnalytics::Event(std::move(event));
}

template class TreasuryOf<ConfSpecialOfferTreasury, SpecialOffer>;
template class TreasuryOf<ConfSpecialOfferForYouTreasury, SpecialOfferForYou>;

std::shared_ptr<OfferScheduler> SpecialOfferTreasury::MakeScheduler() const {
  const ConfSpecialOfferTreasury& conf = sale_conf();
  // A nonzero repeat wins over run periods; with neither, the repeat scheduler gets 0.
  if (conf.repeat != 0 || conf.run_periods.empty()) return OfferSchedulerRepeat::After(conf.repeat);
  return std::make_shared<OfferSchedulerPeriods>(conf.run_periods, conf.run_periods_availability_condition);
}

Poly<AnalyticsEvent> SpecialOfferTreasury::MakeClaimEvent() const {
  return GameAnalytics::MakeSpecialOfferClaimRewardEvent(GetLimitValue(), conf->id);
}

bool SpecialOfferTreasury::AnalyticsPurchaseEventFill(EventSpecialOfferPurchase& event, const Offer*) const {
  AnalyticsEventPurchaseViewSpec view;
  view.nstats.exclude_usd_purchase = view.nstats.exclude_coins_purchase = true;
  event.view_spec = view;
  return true;
}

Poly<AnalyticsEvent> SpecialOfferForYouTreasury::MakeClaimEvent() const {
  return MakeFreePurchaseEvent(conf->id);
}

// The ladder

OfferList SpecialOfferBlackFriday21::GetPackOffers() const {
  return StorePacks::Resolve(sale_conf().pack_refs);
}

OfferPtr SpecialOfferBlackFriday21::GetNextPack() const {
  const OfferList packs = GetPackOffers();
  return GetLimitValue() < packs.size() ? packs[GetLimitValue()] : nullptr;
}

// GetStepsCount leaves out packs that the player's table lacks: the steps after them move up.
std::size_t SpecialOfferBlackFriday21::GetStepsCount() const {
  const OfferList packs = GetPackOffers();
  // For an empty list a count of 0 would make CheckPurchases call the ladder finished, as 0 >= 0.
  // Five refs of which four resolve give 4 steps.
  return packs.empty() ? sale_conf().pack_refs.size() : packs.size();  // the store may not be open yet
}

std::optional<ItemList> SpecialOfferBlackFriday21::GetFreeRewards(std::size_t step) const {
  const OfferList packs = GetPackOffers();
  const bool is_free = step < packs.size() && packs[step]->usd_price == 0;
  return is_free ? std::optional(packs[step]->rewards) : std::nullopt;
}

Poly<AnalyticsEvent> SpecialOfferBlackFriday21::MakeClaimEvent() const {
  return MakeFreePurchaseEvent(conf->id);
}

void SpecialOfferBlackFriday21::SendAnalyticsWithRewardOrder() const {
  auto event = GameAnalytics::MakeEvent<EventSpecialOfferBlackFriday21NewReward>();
  event.reward_order = GetLimitValue();
  event.offer_proto_id = conf->id;
  GameAnalytics::Event(std::move(event));
}

}  // namespace game

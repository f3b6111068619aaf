/*
 * Sells the currency that an advent calendar still needs, in one purchase. The amount missing
 * picks a range of the record, the range names the pack, and the currency is added to a copy of
 * it. Events of the calendar keep the offer up to date and end it once nothing is missing. The ids
 * of the ranges at start and finish are kept in limits, from which the reports read them.
 */
#include "shop/offers/kinds/special_offer_advent_buy_currency.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "core/log.h"
#include "core/text/format.h"
#include "minievents/advent/mesa_advent.h"
#include "minievents/mesa_manager.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "records/analytics/shop_events.h"
#include "shop/offers.h"
#include "shop/offers/core/offer_scheduler.h"
#include "shop/offers/core/special_offers_shared.h"
#include "shop/offers/kinds/store_packs.h"

namespace game {

// An unknown id, or an event of another type, leaves advent null. The offer then has no
// subscriptions, no amount missing and no pack. The callbacks hold this, so their subscriptions
// are kept in the offer.
SpecialOfferAdventBuyCurrency::SpecialOfferAdventBuyCurrency(const ConfSpecialOfferAdventBuyCurrency& conf)
    : SpecialOfferOf(conf), advent(dynamic_cast<MesaAdvent*>(G::self->mesa_manager->FindById(conf.advent))) {
  if (!advent) return;
  advent_events.push_back(
      advent->m3_gameplay->OnCurrencyEarned.Subscribe([this](std::int64_t) { OnCurrencyEarned(); }));
  advent_events.push_back(
      advent->m3_gameplay->OnCurrencySpent.Subscribe([this](std::int64_t) { OnRemainingCurrencyChange(); }));
  advent_events.push_back(advent->OnFinished.Subscribe([this](MesaBase&) { FinishUnlessBought(); }));
}

std::shared_ptr<OfferScheduler> SpecialOfferAdventBuyCurrency::MakeScheduler() const {
  return std::make_shared<OfferSchedulerAdvent>(sale_conf().advent, *G::self->mesa_manager);
}

void SpecialOfferAdventBuyCurrency::OnCurrencyEarned() {
  OnRemainingCurrencyChange();
  if (GetRemaining() == 0) FinishUnlessBought();
}

// Currency that comes from the purchase itself also brings the amount to 0. Without the check for
// a purchase under way, the offer would end as unsold before the purchase is recorded.
void SpecialOfferAdventBuyCurrency::FinishUnlessBought() {
  if (IsRunning() && !shared->IsBeingBought(*this)) Finish();
}

std::int64_t SpecialOfferAdventBuyCurrency::GetRemaining() const {
  return advent ? advent->m3_gameplay->GetRemainingCurrencyToComplete() : 0;
}

// Packs

const SpecialOfferAdventBuyCurrency::Range* SpecialOfferAdventBuyCurrency::GetRewardSpecByCurrencyAmount(
    std::int64_t amount) const {
  // Both ends belong to a range, and the first match wins: with 1 to 12 and 13 to 40, an amount of
  // 12 takes the first. An amount outside them gives null and so no pack.
  for (const Range& range : sale_conf().rewards)
    if (range.min_currency <= amount && amount <= range.max_currency) return &range;
  return nullptr;
}

// The pack is chosen by the amount still missing, not by the currency passed in, which is just
// what the copy will list.
OfferPtr SpecialOfferAdventBuyCurrency::PackWith(std::int64_t currency, bool and_its_own) const {
  const Range* const range = advent ? GetRewardSpecByCurrencyAmount(GetRemaining()) : nullptr;
  const OfferPtr pack = range ? StorePacks::Resolve(range->pack_ref) : nullptr;
  if (!pack) return nullptr;
  // The rewards are changed below, so this works on a copy and leaves the store's pack as it is.
  const auto copy = StorePacks::Copy(*pack);
  if (!and_its_own) copy->rewards.clear();
  copy->rewards.push_back(IInventory::MakeItem(advent->m3_gameplay->GetShopCurrency(), currency));
  return copy;
}

SpecialOfferAdventBuyCurrency* SpecialOfferAdventBuyCurrency::FindRunning(const MesaAdvent& advent) {
  for (SpecialOffer* offer : G::self->special_offers->GetActiveOffers())
    if (auto* const sale = dynamic_cast<SpecialOfferAdventBuyCurrency*>(offer);
        sale && sale->advent == &advent && sale->IsInteractive())
      return sale;
  return nullptr;
}

OfferPtr SpecialOfferAdventBuyCurrency::GetOffer() const {
  return advent ? PackWith(GetRemaining(), true) : nullptr;
}

OfferPtr SpecialOfferAdventBuyCurrency::GetBillingOffer() const {
  // Billing gets the pack without its own rewards and with a currency of 0. What the buyer
  // receives is worked out in TryGetRewardsForPurchase.
  return PackWith(0, false);
}

OfferList SpecialOfferAdventBuyCurrency::GetPackOffers() const {
  OfferList packs;
  // Takes the packs of all ranges, not just the current one, so a purchase still counts if
  // currency earned meanwhile has moved the offer to another range.
  for (const Range& range : sale_conf().rewards)
    if (OfferPtr pack = StorePacks::Resolve(range.pack_ref)) packs.push_back(std::move(pack));
  return packs;
}

bool SpecialOfferAdventBuyCurrency::PurchaseIsRelevant(const Offer& pack) const {
  return StorePacks::Contains(GetPackOffers(), pack);
}

std::optional<ItemList> SpecialOfferAdventBuyCurrency::TryGetRewardsForPurchase(const Offer& pack) const {
  if (!advent || !PurchaseIsRelevant(pack)) return std::nullopt;
  // The amount is read when the rewards are asked for: with 12 missing the buyer gets 12,
  // whichever pack was paid.
  return ItemList{IInventory::MakeItem(advent->m3_gameplay->GetShopCurrency(), GetRemaining())};
}

bool SpecialOfferAdventBuyCurrency::CanHonour() const {
  return advent && advent->IsActive() && GetRemaining() > 0;
}

// Returns the index in the store's table, not the place among the ranges, and 0 for a null or
// foreign pack.
std::int32_t SpecialOfferAdventBuyCurrency::GetPurchasePackIndex(const Offer* pack) const {
  for (const Range& range : sale_conf().rewards)
    if (const OfferPtr own = StorePacks::Resolve(range.pack_ref); pack && own && own->sku == pack->sku)
      return range.pack_ref.index;
  return 0;
}

// Lifecycle

void SpecialOfferAdventBuyCurrency::OnFirstRun() {
  // The id has to be stored before the event below reads it back.
  RememberSpecId(sale_conf().start_spec_id_limit);
  auto event = GameAnalytics::MakeSpecialOfferAdventBuyCurrency<EventSpecialOfferStartAdventBuyCurrency>(conf->id);
  event.start_spec_id = GetSpecId(sale_conf().start_spec_id_limit);
  GameAnalytics::Event(std::move(event));
  is_first_run = true;
  ShowStartUI();
}

void SpecialOfferAdventBuyCurrency::ShowStartUI() {
  if (!CanRemindInThisSession()) SpecialOffer::ShowStartUI();
}

void SpecialOfferAdventBuyCurrency::ShowOfferWindow(std::function<void()>) {
  OnHUDIconClick(true);
}

void SpecialOfferAdventBuyCurrency::OnPurchaseIntention(const Offer& pack) {
  SpecialOffer::OnPurchaseIntention(pack);
  // The range is noted before the purchase, because afterwards nothing is missing and the range
  // that was sold can't be found any more.
  RememberSpecId(sale_conf().finish_spec_id_limit);
}

void SpecialOfferAdventBuyCurrency::OnFinish() {
  // The argument serves just to name the event type, as both reports are filled in the same way.
  const auto report = [this]<class T>(T) {
    auto event = GameAnalytics::MakeSpecialOfferAdventBuyCurrency<T>(conf->id);
    event.start_spec_id = GetSpecId(sale_conf().start_spec_id_limit);
    event.finish_spec_id = GetSpecId(sale_conf().finish_spec_id_limit);
    GameAnalytics::Event(std::move(event));
  };
  // A bought offer keeps the id noted at the intention to buy. An unsold one notes its range now.
  if (state == EnumSpecialOfferState::FinishedPurchased) {
    report(EventSpecialOfferPurchaseAdventBuyCurrency());
  } else {
    RememberSpecId(sale_conf().finish_spec_id_limit);
    report(EventSpecialOfferFinishAdventBuyCurrency());
  }
  CloseWindow();
}

// Reports

std::uint32_t SpecialOfferAdventBuyCurrency::GetRewardSpecIdWithRemainingCurrency() const {
  const Range* const range = GetRewardSpecByCurrencyAmount(GetRemaining());
  if (!range)
    Log::Info(Format("[SendAnalyticsStartEvent] Can't find spec for remaining currency amount {0}", {GetRemaining()}));
  return range ? range->id : 0;
}

std::uint32_t SpecialOfferAdventBuyCurrency::GetSpecId(EnumLimit limit) const {
  return G::self->limits->TryGetValue({limit, conf->id});
}

void SpecialOfferAdventBuyCurrency::RememberSpecId(EnumLimit limit) const {
  // An amount without a range is stored as 0.
  G::self->limits->Set({limit, conf->id}, std::int32_t(GetRewardSpecIdWithRemainingCurrency()), GetTimeStamp());
}

bool SpecialOfferAdventBuyCurrency::AnalyticsPurchaseEventFill(EventSpecialOfferPurchase& event,
                                                               const Offer* pack) const {
  event.offer_pack_index = GetPurchasePackIndex(pack);
  return true;
}

}  // namespace game

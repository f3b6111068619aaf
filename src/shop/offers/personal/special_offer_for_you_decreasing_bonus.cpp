/*
 * Sells packs whose rewards depend on how much of the offer's time is left. FindInterval maps the
 * seconds left to an interval, GetOffer puts that interval's rewards on a copy of the store's
 * pack, and the listing, the clock and the purchase check build on these two. GetSoldOffer does
 * the same for the moment the payment was recorded, so a pack paid for late keeps the rewards of
 * its earlier interval.
 */
#include "shop/offers/personal/special_offer_for_you_decreasing_bonus.h"

#include <algorithm>

#include "progression/inventory/inventory.h"
#include "shop/offers/core/special_offers_shared.h"
#include "shop/offers/kinds/store_packs.h"

namespace game {

using Bonus = SpecialOfferForYouDecreasingBonus;

const std::vector<Bonus::PackRef>& Bonus::GetPackRefs() const {
  using OfGrade = ConfSpecialOfferForYouDecreasingBonusGrade2Refs;
  return StorePacks::FindForGrade(sale_conf().grade2refs, &OfGrade::billing_grade)->pack_refs;
}

// FindInterval lets an interval without a duration last to the end, and so does the last one.
std::size_t Bonus::FindInterval(const PackRef& ref, std::int64_t& time_left, std::int64_t& its_end) const {
  // NOW is replaced through the reference, as GetOfferIntervalLeft subtracts from the same value.
  if (time_left < 0) time_left = GetOfferFullTimeLeft();
  std::int64_t end = conf->duration;
  its_end = 0;
  for (std::size_t i = 0; i < ref.interval2reward.size(); ++i) {
    const std::uint32_t duration = ref.interval2reward[i].duration;
    if (duration == 0) return i;
    end -= duration;
    // For an offer of 100 s with intervals of 40, 30 and 30, 50 s left is below the first end, 60,
    // but not below the second, 30: index 1, with 20 s to go.
    if (end < 0 || time_left < end) continue;
    its_end = end;
    return i;
  }
  return ref.interval2reward.size() - 1;
}

const Bonus::Interval& Bonus::GetIntervalReward(const PackRef& ref, std::int64_t time_left) const {
  std::int64_t its_end = 0;
  return ref.interval2reward.at(FindInterval(ref, time_left, its_end));
}

std::uint32_t Bonus::GetOfferIntervalLeft(std::int64_t time_left) const {
  std::int64_t its_end = 0;
  FindInterval(GetFirstPackRef(), time_left, its_end);
  return std::uint32_t(time_left - its_end);
}

std::uint32_t Bonus::GetOfferTimeLeft() const {
  // With 60 s left and an interval that ends at 60, the difference is 0; the 1 covers that second.
  return std::max(GetOfferIntervalLeft(), std::min(GetOfferFullTimeLeft(), 1u));
}

OfferPtr Bonus::GetOffer(const PackRef& ref, std::int64_t time_left) const {
  const OfferPtr pack = StorePacks::Resolve(ref.pack_ref);
  if (!pack) return nullptr;
  const auto copy = StorePacks::Copy(*pack);
  copy->rewards = GetIntervalReward(ref, time_left).rewards;
  return copy;
}

OfferList Bonus::GetPackOffers() const {
  OfferList packs;
  for (const PackRef& ref : GetPackRefs())
    if (OfferPtr pack = GetOffer(ref)) packs.push_back(std::move(pack));
  return packs;
}

OfferPtr Bonus::GetSoldOffer(const OfferPtr& pack) const {
  const DataSpecialOfferPayment* const payment = shared->FindPayment(*this, pack->sku);
  // A finish at 1000 and a payment at 950 give 50 s left.
  const std::int64_t time_left = payment ? std::int64_t{GetCalendarFinishStamp()} - payment->stamp : NOW;
  for (const PackRef& ref : GetPackRefs())
    if (const OfferPtr own = GetOffer(ref, time_left); own && own->sku == pack->sku)
      return StorePacks::Add(own, pack, ref.pack_ref);
  return pack;
}

// TryGetRewardsForPurchase has no extras for the offer's packs: the whole bonus is in what is sold.
std::optional<ItemList> Bonus::TryGetRewardsForPurchase(const Offer& pack) const {
  return PurchaseIsRelevant(pack) ? std::optional(ItemList()) : std::nullopt;
}

bool Bonus::PurchaseIsRelevant(const Offer& pack) const {
  return StorePacks::Contains(GetPackOffers(), pack);
}

void Bonus::OnFirstRun() {
  if (const std::uint32_t item = sale_conf().time_item) G::self->player_inventory->SetTotalAmount(item, 0);
  ShowStartUIIfInteractive();
}

}  // namespace game

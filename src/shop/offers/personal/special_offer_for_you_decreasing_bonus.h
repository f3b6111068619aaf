// SpecialOfferForYouDecreasingBonus gives less the longer it runs. Its time is cut into intervals; a pack gives what
// its present one says, and the offer's clock shows what is left of that.
#pragma once

#include "records/offers/personal.h"
#include "shop/offers/personal/special_offer_for_you.h"

namespace game {

class SpecialOfferForYouDecreasingBonus final
    : public SpecialOfferOf<ConfSpecialOfferForYouDecreasingBonus, SpecialOfferForYou> {
 public:
  using PackRef = ConfSpecialOfferForYouDecreasingBonusBillingItemRef;
  using Interval = ConfSpecialOfferForYouDecreasingBonusInterval;
  static constexpr std::int64_t NOW = -1;  // in place of the seconds that are left of the whole offer

  using SpecialOfferOf::SpecialOfferOf;

  const std::vector<PackRef>& GetPackRefs() const;  // for the grade of the player's table
  const PackRef& GetFirstPackRef() const { return GetPackRefs().front(); }
  const Interval& GetIntervalReward(const PackRef& ref, std::int64_t time_left = NOW) const;
  std::uint32_t GetOfferIntervalLeft(std::int64_t time_left = NOW) const;
  std::uint32_t GetOfferFullTimeLeft() const { return SpecialOffer::GetOfferTimeLeft(); }
  std::uint32_t GetIntervalBonus() const { return GetIntervalReward(GetFirstPackRef()).bonus; }  // in percent
  // A copy that gives what it gives then; none: the store lacks it.
  OfferPtr GetOffer(const PackRef& ref, std::int64_t time_left = NOW) const;

  std::uint32_t GetOfferTimeLeft() const override;  // of the interval; 0 only when the offer is over
  OfferList GetPackOffers() const override;
  OfferPtr GetBillingOffer() const override { return GetOffer(GetFirstPackRef()); }
  OfferPtr GetSoldOffer(const OfferPtr& pack) const override;  // as it was when the player began to pay
  std::optional<ItemList> TryGetRewardsForPurchase(const Offer& pack) const override;
  bool PurchaseIsRelevant(const Offer& pack) const override;
  bool IsInteractive() const override { return !GetPackOffers().empty(); }

 private:
  // The interval that lasts, and the time that will be left of the offer when it ends.
  std::size_t FindInterval(const PackRef& ref, std::int64_t& time_left, std::int64_t& its_end) const;

  void OnFirstRun() override;
  void OnPurchase(const PurchaseRequest&) override { SetState(EnumSpecialOfferState::FinishedPurchased); }
};

}  // namespace game

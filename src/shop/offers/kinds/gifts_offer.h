// GiftsOffer gives a pack's goods several times over, and items that depend on the grade of the player's table.
#pragma once

#include <vector>

#include "records/offers/packs.h"
#include "shop/offers/kinds/bank_packs_offer.h"

namespace game {

class GiftsOffer : public BankPacksOffer {
 public:
  using BankPacksOffer::BankPacksOffer;

  OfferList GetPackOffers() const override;
  ItemList GetRewardsFor(const Offer& pack) const;          // what is added to it
  ItemList GetOriginalRewardsFor(const Offer& pack) const;  // what the store gives for it
  const ConfSpecialOfferBlackFridayBillingItemRef* GetConfForReward(const Offer& pack) const;  // none: not its pack

  void MakeReminder(SpecialOfferReminder* its_reminder) override;  // before all others

 protected:
  using PackRefs = std::vector<ConfSpecialOfferBlackFridayBillingItemRef>;
  virtual const PackRefs& GetPackRefs() const = 0;
  void OnFirstRun() override { ShowStartUIIfInteractive(); }

 private:
  static ItemList GiftsOf(const ConfSpecialOfferBlackFridayBillingItemRef& ref, const Offer& pack);
};

class SpecialOfferBlackFriday final : public SpecialOfferOf<ConfSpecialOfferBlackFriday, GiftsOffer> {
 public:
  using SpecialOfferOf::SpecialOfferOf;

 private:
  const PackRefs& GetPackRefs() const override { return sale_conf().pack_refs; }
};

}  // namespace game

// Offers that double the season's medals.
#pragma once

#include "shop/offers/kinds/bonus_offers.h"
#include "shop/offers/kinds/pack_sale.h"

namespace game {

// SpecialOfferBattlePassXMultiply adds to the season's medals. It has no window; its icon leads to the season.
class SpecialOfferBattlePassXMultiply final : public BonusOffer<ConfSpecialOfferBattlePassMultiply> {
 public:
  using BonusOffer::BonusOffer;
  bool IconExtraCondition() const override;
  void OnHUDIconClick(bool wait_other_ui) override;
};

// SpecialOfferBattlePassXMultiplyAnnounce tells that the season's medals are going to count double; its pack is sold by
// the way.
class SpecialOfferBattlePassXMultiplyAnnounce final
    : public SpecialOfferOf<ConfSpecialOfferBattlePassMultiplyAnnounce, PackSale<SpecialOffer>> {
 public:
  using SpecialOfferOf::SpecialOfferOf;
  bool IsInteractive() const override;  // its season runs, and has a ticket that can be sold
  // A ticket is up to the offer of its season, and so are the thanks for it.
  bool CanHonour() const override;
  std::optional<ItemList> TryGetRewardsForPurchase(const Offer&) const override { return std::nullopt; }

 private:
  std::span<const ConfBillingItemRef> GetPackRefs() const override { return {&sale_conf().pack_ref, 1}; }
  void OnFirstRun() override;
};

}  // namespace game

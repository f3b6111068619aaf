// Special offers that run because a test or a visit says so, in place of the root's manager.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "shop/billing/offer.h"
#include "shop/offers.h"

namespace game {

class StagedOffers final : public SpecialOffersManager {
 public:
  static StagedOffers& Install();

  // Of the record "@marketing/offer/NAME". It sells its own pack if it has one, and otherwise improves the bank's.
  SpecialOffer& Run(const std::string& name, const std::string& own_pack = {}, std::uint32_t seconds = 7200);
  static OfferPtr Pack(const std::string& short_name);

  SpecialOffer* ActiveOfferById(std::uint32_t id) const override;
  SpecialOffer* OfferByProtoId(std::uint32_t id) const override { return ActiveOfferById(id); }
  SpecialOffer* ActiveOfferFromGroup(EnumSpecialOfferGroup group) const override;
  std::vector<SpecialOffer*> GetActiveOffers() const override;
  PurchaseRewards GetRewardsForPurchase(const Offer& pack) const override;
  OfferPtr ReplaceOffer(const OfferPtr& pack) const override;

 private:
  std::vector<std::unique_ptr<SpecialOffer>> offers;
};

}  // namespace game

// SeasonTicketOffers sells the golden ticket of the battle pass's season as long as the season runs.
#pragma once

#include <memory>
#include <vector>

#include "shop/offers.h"

namespace game {

class Configs;

class SeasonTicketOffers final : public SpecialOffersManager {  // stub: the plan's other offers, beside these
 public:
  explicit SeasonTicketOffers(Configs& configs);

  SpecialOffer* OfferByProtoId(std::uint32_t id) const override;  // also one that doesn't run
  SpecialOffer* ActiveOfferById(std::uint32_t id) const override;
  std::vector<SpecialOffer*> GetActiveOffers() const override;
  PurchaseRewards GetRewardsForPurchase(const Offer& pack) const override;

 private:
  std::vector<std::unique_ptr<SpecialOffer>> offers;
};

}  // namespace game

// BankPacksOffer improves packs of the bank while it runs: the bank shows its copies, and who buys one of the packs
// gets what the copy holds. The store's own packs stay as they are.
#pragma once

#include <cstdint>

#include "shop/offers/core/special_offer.h"

namespace game {

class BankPacksOffer : public SpecialOffer {
 public:
  using SpecialOffer::SpecialOffer;

  OfferList GetPackOffers() const override = 0;  // the copies, made anew
  bool PurchaseIsRelevant(const Offer& pack) const override;
  std::int32_t GetPurchasePackIndex(const Offer* pack) const;  // -1: it is none of them
  bool IsInteractive() const override;

 protected:
  void OnPurchase(const PurchaseRequest&) override { SetState(EnumSpecialOfferState::FinishedPurchased); }
  bool AnalyticsPurchaseEventFill(EventSpecialOfferPurchase& event, const Offer* pack) const override;
};

}  // namespace game

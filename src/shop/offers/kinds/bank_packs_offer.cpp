#include "shop/offers/kinds/bank_packs_offer.h"

#include "records/analytics/shop_events.h"
#include "shop/offers/kinds/store_packs.h"

namespace game {

bool BankPacksOffer::PurchaseIsRelevant(const Offer& pack) const {
  return StorePacks::Contains(GetPackOffers(), pack);
}

std::int32_t BankPacksOffer::GetPurchasePackIndex(const Offer* pack) const {
  return StorePacks::IndexOf(GetPackOffers(), pack);
}

bool BankPacksOffer::IsInteractive() const {
  return StorePacks::IsReady() && !GetPackOffers().empty();
}

bool BankPacksOffer::AnalyticsPurchaseEventFill(EventSpecialOfferPurchase& event, const Offer* pack) const {
  event.offer_pack_index = GetPurchasePackIndex(pack);
  return true;
}

}  // namespace game

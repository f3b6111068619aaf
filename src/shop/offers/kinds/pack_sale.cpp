/*
 * Resolves the pack references of a sale into packs of the store and answers from that list what
 * is shown, which pack stands for the sale and whether a purchase belongs to it. The list is built
 * anew on each call, so changed references take effect at once. The kinds below supply references,
 * schedulers and reports.
 */
#include "shop/offers/kinds/pack_sale.h"

#include "records/analytics/shop_events.h"
#include "shop/offers/core/offer_scheduler.h"
#include "shop/offers/kinds/store_packs.h"
#include "shop/offers/personal/special_offer_for_you.h"

namespace game {

template <class Base>
OfferList PackSale<Base>::GetPackOffers() const {
  return StorePacks::Resolve(GetPackRefs());
}

template <class Base>
OfferPtr PackSale<Base>::GetBillingOffer() const {
  return StorePacks::FindDearest(GetPackOffers());
}

template <class Base>
bool PackSale<Base>::PurchaseIsRelevant(const Offer& pack) const {
  return StorePacks::Contains(GetPackOffers(), pack);
}

template <class Base>
bool PackSale<Base>::IsInteractive() const {
  return StorePacks::IsReady() && !GetPackOffers().empty();
}

// The bodies of the template are in this source file, so a further Base needs its own line here,
// or it won't link.
template class PackSale<SpecialOffer>;
template class PackSale<SpecialOfferForYou>;

std::shared_ptr<OfferScheduler> SpecialOfferSinglePackSale::MakeScheduler() const {
  return OfferSchedulerRepeat::After(sale_conf().repeat);
}

std::shared_ptr<OfferScheduler> SpecialOfferTwoPackSale::MakeScheduler() const {
  return OfferSchedulerRepeat::After(sale_conf().repeat);
}

void SpecialOfferTwoPackSale::AnalyticsStartEventFill(EventSpecialOfferStart& event) const {
  ReportPackPrices(event, GetPackOffers());
}

bool SpecialOfferTwoPackSale::AnalyticsPurchaseEventFill(EventSpecialOfferPurchase& event, const Offer*) const {
  ReportPackPrices(event, GetPackOffers());
  // The group is 0 once CheckShouldShowUI has been called, else 1.
  event.ab_group_index = came_unasked ? 0 : 1;
  return true;
}

std::shared_ptr<OfferScheduler> SpecialOfferSofa::MakeScheduler() const {
  return std::make_shared<OfferSchedulerRelaunch>();
}

bool SpecialOfferSofa::AnalyticsPurchaseEventFill(EventSpecialOfferPurchase& event, const Offer* pack) const {
  event.offer_pack_index = StorePacks::IndexOf(GetPackOffers(), pack);
  return true;
}

OfferPtr SpecialOfferGoldenTree::GetBillingOffer() const {
  const OfferList packs = GetPackOffers();
  return packs.empty() ? nullptr : packs.front();
}

}  // namespace game

#include "shop/offers/core/special_offers_sub_manager.h"

#include <algorithm>

#include "common/g.h"
#include "progression/record_names.h"
#include "save/configs.h"
#include "shop/billing/purchase_request.h"
#include "shop/offers/core/offer_scheduler.h"
#include "shop/offers/core/special_offer.h"
#include "shop/offers/core/special_offers_shared.h"

namespace game {

SpecialOffer* SpecialOffersSubManagerBase::ActiveOfferByProtoId(std::uint32_t id) const {
  for (SpecialOffer* offer : GetActiveOffers())
    if (offer->conf->id == id) return offer;
  return nullptr;
}

SpecialOffer* SpecialOffersSubManagerBase::ActiveOfferFromGroup(EnumSpecialOfferGroup group) const {
  for (SpecialOffer* offer : GetActiveOffers())
    if (offer->conf->group == group) return offer;
  return nullptr;
}

void SpecialOffersSubManagerBase::OnM3Win(UIQueue& uis, M3GameSession& game) {
  for (SpecialOffer* offer : GetActiveOffers()) offer->TrackM3Win(uis, game);
}

void SpecialOffersSubManagerBase::OnEnterIdle() {
  for (SpecialOffer* offer : GetActiveOffers()) offer->TrackEnterIdle();
}

void SpecialOffersSubManagerBase::OnBillingPurchaseIntention(const Offer& pack) {
  for (SpecialOffer* offer : GetActiveOffers()) offer->TrackPurchaseIntention(pack);
}

// Purchases

std::vector<SpecialOffer*> SpecialOffersSubManagerBase::GetSellers(const Offer& pack) const {
  std::vector<SpecialOffer*> sellers = GetActiveOffers();
  std::erase_if(sellers, [&](const SpecialOffer* offer) { return !offer->PurchaseIsRelevant(pack); });
  for (const DataSpecialOfferPayment& payment : shared.GetPromises()) {
    SpecialOffer* const offer = payment.sku == pack.sku ? FindBegun(payment.offer_id) : nullptr;
    if (offer && std::ranges::count(sellers, offer) == 0) sellers.push_back(offer);
  }
  return sellers;
}

void SpecialOffersSubManagerBase::OnBillingPurchase(const PurchaseRequest& request) {
  if (!request.IsSuccess()) return;
  for (SpecialOffer* offer : GetSellers(*request.offer)) offer->TrackPurchase(request);
  RefreshActiveList();
}

OfferPtr SpecialOffersSubManagerBase::GetSoldOffer(OfferPtr pack) const {
  for (const SpecialOffer* offer : GetSellers(*pack)) pack = offer->GetSoldOffer(pack);
  return pack;
}

SpecialOffersSubManagerBase::PurchaseRewards SpecialOffersSubManagerBase::GetRewardsForPurchase(
    const Offer& pack) const {
  PurchaseRewards rewards;
  for (const SpecialOffer* offer : GetSellers(pack))
    if (auto extras = offer->TryGetRewardsForPurchase(pack)) rewards.emplace_back(offer->conf->id, std::move(*extras));
  return rewards;
}

bool SpecialOffersSubManagerBase::IsMissing(std::uint32_t offer_id) {
  const auto* const offer = G::self->conf->Find<ConfSpecialOffer>(offer_id);
  const auto is_to_come = [](const ConfUI& window) { return !window.ui_class.empty() && !IsValid(&window); };
  return !offer || is_to_come(offer->window) ||
         std::ranges::any_of(offer->window_ab_test, is_to_come, &ConfWindow::window);
}

void SpecialOffersSubManagerBase::WrapSchedulerWithDLCCheck(SpecialOffer& offer) const {
  offer.scheduler =
      std::make_shared<SchedulerDecoratorDLCCheck>(std::move(offer.scheduler), *G::self->dlc_dependencies);
}

OfferSchedulerDebug& SpecialOffersSubManagerBase::MakeDebugScheduler(std::shared_ptr<OfferScheduler>& scheduler) {
  if (auto* const known = dynamic_cast<OfferSchedulerDebug*>(scheduler.get())) return *known;
  auto debug = std::make_shared<OfferSchedulerDebug>(std::move(scheduler));
  scheduler = debug;
  return *debug;
}

}  // namespace game

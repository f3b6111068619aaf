#include "shop/offers/core/special_offers_shared.h"

#include <algorithm>
#include <iterator>

#include "common/g.h"
#include "shop/billing/billing.h"
#include "shop/billing/purchase_request.h"
#include "shop/offers/core/special_offer.h"
#include "world/idle/activities/limiter.h"

namespace game {

void SpecialOffersShared::Enqueue(std::deque<SpecialOffer*>& queue, SpecialOffer& offer) {
  if (std::ranges::count(queue, &offer) == 0) queue.push_back(&offer);
}

void SpecialOffersShared::CountUnaskedWindow() const {
  if (ui_showing_limiter) ui_showing_limiter->IncIfNotMax();
}

std::shared_ptr<const bool> SpecialOffersShared::SendWindowOf(const SpecialOffer& offer) {
  const auto sent = std::make_shared<const bool>();
  windows_on_their_way[&offer] = sent;
  return sent;
}

bool SpecialOffersShared::IsWindowOnItsWay(const SpecialOffer& offer) const {
  const auto window = windows_on_their_way.find(&offer);
  return window != windows_on_their_way.end() && !window->second.expired();
}

// The store has one payment for a pack at a time, so the latest attempt counts.
void SpecialOffersShared::Promise(const Offer& pack, const std::vector<SpecialOffer*>& running) {
  const auto others = std::ranges::stable_partition(
      payments, [&](const DataSpecialOfferPayment& payment) { return payment.sku != pack.sku; });
  replaced.assign(others.begin(), others.end());
  payments.erase(others.begin(), others.end());
  for (const SpecialOffer* offer : running) {
    if (!offer->PurchaseIsRelevant(pack)) continue;
    DataSpecialOfferPayment& payment = payments.emplace_back();
    payment.offer_id = offer->conf->id;
    payment.sku = pack.sku;
    payment.stamp = offer->GetTimeStamp();
  }
}

std::vector<DataSpecialOfferPayment> SpecialOffersShared::GetPromises() const {
  std::vector<DataSpecialOfferPayment> promises = payments;
  promises.insert(promises.end(), replaced.begin(), replaced.end());
  return promises;
}

// An attempt that has failed leaves an earlier payment as it was: the store may refuse a second one for that reason. A
// payment for which nothing can be given now stays with the store, and comes again.
void SpecialOffersShared::ForgetSettled(const PurchaseRequest& request) {
  using enum EnumBillingPaymentResult;
  if (request.result == PENDING || request.result == ERR_BUSY || request.result == ERR_ITEM_UNAVAILABLE) return;
  const auto is_its = [&](const DataSpecialOfferPayment& payment) { return payment.sku == request.sku; };
  std::erase_if(payments, is_its);
  if (!request.IsSuccess()) std::ranges::copy_if(replaced, std::back_inserter(payments), is_its);
  std::erase_if(replaced, is_its);
}

const DataSpecialOfferPayment* SpecialOffersShared::FindPayment(const SpecialOffer& offer,
                                                                const std::string& sku) const {
  const auto found = std::ranges::find_if(payments, [&](const DataSpecialOfferPayment& payment) {
    return payment.offer_id == offer.conf->id && payment.sku == sku;
  });
  return found != payments.end() ? &*found : nullptr;
}

bool SpecialOffersShared::IsBeingBought(const SpecialOffer& offer) const {
  return G::self->billing->IsBusy() && std::ranges::count(payments, offer.conf->id, &DataSpecialOfferPayment::offer_id);
}

}  // namespace game

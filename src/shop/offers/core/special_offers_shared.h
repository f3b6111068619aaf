// State that the manager of special offers, its sub-managers and the offers have in common.
#pragma once

#include <deque>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "records/save/shop.h"
#include "shop/billing/offer.h"

namespace game {

class Limiter;
class SpecialOffer;
struct PurchaseRequest;

struct SpecialOffersShared {
  void Enqueue(std::deque<SpecialOffer*>& queue, SpecialOffer& offer);  // unless it waits there already

  void CountUnaskedWindow() const;  // or the reminder would open one more before the next level

  // The offer's window is on its way for as long as somebody keeps what SendWindowOf gives.
  std::shared_ptr<const bool> SendWindowOf(const SpecialOffer& offer);
  bool IsWindowOnItsWay(const SpecialOffer& offer) const;

  // An offer ends in time, but keeps its word for a payment that was begun before, however late that settles.
  void Promise(const Offer& pack, const std::vector<SpecialOffer*>& running);
  void ForgetSettled(const PurchaseRequest& request);
  std::vector<DataSpecialOfferPayment> GetPromises() const;  // also those that the latest attempt has replaced
  const DataSpecialOfferPayment* FindPayment(const SpecialOffer& offer, const std::string& sku) const;
  bool IsBeingBought(const SpecialOffer& offer) const;  // the player is in the store, and the offer waits for them

  std::deque<SpecialOffer*> start_ui_queue;     // whose windows wait to be shown unasked
  std::deque<SpecialOffer*> complete_ui_queue;  // the same when they have ended
  Limiter* ui_showing_limiter = nullptr;
  Event<> OnOffersRefreshed;                      // offers have begun or ended
  std::vector<DataSpecialOfferPayment> payments;  // under way

 private:
  std::map<const SpecialOffer*, std::weak_ptr<const bool>> windows_on_their_way;
  std::vector<DataSpecialOfferPayment> replaced;  // by the latest attempt, should that fail or settle later
};

}  // namespace game

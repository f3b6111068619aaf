// BillingGameCallbacks is the game's side of a purchase: it grants the goods, saves, shows the result and tells the
// other features.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "shop/billing/purchase_request.h"

namespace game {

class BillingGameCallbacks {
 public:
  static void OnBillingInitialized(EnumBillingInitResult result) { OnInit(result); }
  static void OnBillingPurchaseInit(const Offer& offer);
  static void OnBillingPurchase(PurchaseRequest& request);
  // OnPaymentRestored grants a purchase that the servers order. Its first save has the goods, for it also says that the
  // order was carried out.
  static void OnPaymentRestored(PurchaseRequest& request);
  static void OnBillingPurchaseConsumed(const PurchaseRequest& request, ConsumptionResult result);

  inline static Event<const PurchaseRequest&> OnPurchase;  // however it has ended; after the grant
  inline static Event<const Offer&> OnPurchaseIntention;
  inline static Event<EnumBillingInitResult> OnInit;

 private:
  static void OnBillingSuccess(PurchaseRequest& request);
};

}  // namespace game

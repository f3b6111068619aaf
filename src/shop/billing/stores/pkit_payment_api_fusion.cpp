/*
 * Puts the device's store and the web market behind one payment interface, each served by its own
 * PKITPaymentAPI. Init starts the store, and only the store's OK starts the market, whose answer
 * then releases the caller's OK. From then on PickAPI chooses the seller, while market_orders
 * remembers who sold what.
 */
#include "shop/billing/stores/pkit_payment_api_fusion.h"

#include "analytics/analytics_extensions.h"
#include "core/text/format.h"
#include "shop/billing/billing.h"

namespace game {

PKITPaymentAPIFusion::PKITPaymentAPIFusion(const PKITBridge& pkit, IPKITBank& store, IPKITBank& market,
                                           const std::vector<std::string>& skus,
                                           WebViewSelectionDelegate SelectionDelegate)
    : impl_native{"PKITPaymentAPI", std::make_unique<PKITPaymentAPI>(pkit, store, skus)},
      impl_web{"PinefieldMarketPaymentAPI", std::make_unique<PKITPaymentAPI>(pkit, market, skus)},
      SelectionDelegate(std::move(SelectionDelegate)) {}

void PKITPaymentAPIFusion::Init(InitHandler handler) {
  init_handler = std::move(handler);
  InitImplementation(impl_native);
}

void PKITPaymentAPIFusion::InitImplementation(ImplInfo& impl) {
  // The listener is set before Init, because the bank can deliver earlier purchases as soon as it
  // is connected.
  impl.api->OnPurchased = [this, &impl](PurchaseRequest& request) {
    // The id is noted before Report, since the listener may consume the purchase within that call.
    if (&impl == &impl_web) market_orders.insert(request.transaction_id);
    Report(request);
  };
  impl.api->Init([this, &impl](EnumBillingInitResult result) { OnImplementationInitialized(impl, result); });
}

// OnImplementationInitialized makes all depend on the store; the market may be missing. Either may come later.
void PKITPaymentAPIFusion::OnImplementationInitialized(ImplInfo& impl, EnumBillingInitResult result) {
  impl.ready = result == EnumBillingInitResult::OK;
  Billing::logger->Debug(
      Format("Billing implementation {0} init done, ok: {1} ({2})", {impl.name, impl.ready, StatsName(result)}));
  // The caller is not answered yet. A silent market does not block it for good: the market's own
  // timer turns silence into a failure.
  if (&impl == &impl_native && impl.ready) return InitImplementation(impl_web);
  if (&impl == &impl_web) currency_code = impl_native.api->currency();
  // The handler can be called more than once: a market that fails first and opens later brings OK
  // twice.
  init_handler(impl_native.ready ? EnumBillingInitResult::OK : result);
}

PKITPaymentAPI& PKITPaymentAPIFusion::PickAPI() const {
  // The delegate is not consulted until the market is ready.
  return impl_web.ready && SelectionDelegate(currency_code) ? *impl_web.api : *impl_native.api;
}

// Consume tells the store that has sold the purchase, whichever store sells now.
void PKITPaymentAPIFusion::Consume(const PurchaseRequest& request, const ConsumptionHandler& handler) {
  const ImplInfo& seller = market_orders.contains(request.transaction_id) ? impl_web : impl_native;
  seller.api->Consume(request, handler);
}

void PKITPaymentAPIFusion::SetSKUTransformation(std::shared_ptr<const ISKUTransformer> transformer) {
  impl_native.api->SetSKUTransformation(transformer);
  impl_web.api->SetSKUTransformation(transformer);
}

}  // namespace game

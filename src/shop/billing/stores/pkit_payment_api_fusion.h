// PKITPaymentAPIFusion sells through the device's store, or through the web market where the currency calls for it.
#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "shop/billing/stores/pkit_payment_api.h"

namespace game {

// Both sellers are built and owned here, but the two banks and the bridge are only referred to and
// must outlive the object.
class PKITPaymentAPIFusion final : public PaymentAPI,
                                   public IPromotedPaymentAPI,
                                   public IAPIWithCurrencyInfo,
                                   public IAPIWithTransformableSKU {
 public:
  using WebViewSelectionDelegate = std::function<bool(const std::string& currency)>;

  PKITPaymentAPIFusion(const PKITBridge& pkit, IPKITBank& store, IPKITBank& market,
                       const std::vector<std::string>& skus, WebViewSelectionDelegate SelectionDelegate);

  void Init(InitHandler handler) override;
  // The seller is picked anew at each call, so price and purchase agree only while the market's
  // readiness and the delegate's answer stay the same.
  void Purchase(const std::string& sku, const std::string& payload) override { PickAPI().Purchase(sku, payload); }
  void Consume(const PurchaseRequest& request, const ConsumptionHandler& handler) override;
  std::string GetLocalizedPrice(const std::string& sku) const override { return PickAPI().GetLocalizedPrice(sku); }
  std::string currency() const override { return currency_code; }
  void SetSKUTransformation(std::shared_ptr<const ISKUTransformer> transformer) override;

  // Only the seller picked now is asked; a promotion that waits at the other one is not reported.
  bool PromotedPaymentPendingExists() const override { return PickAPI().PromotedPaymentPendingExists(); }
  std::string PromotedPaymentPendingGetSKU() const override { return PickAPI().PromotedPaymentPendingGetSKU(); }
  void PromotedPaymentPendingContinue(const std::string& payload) override {
    PickAPI().PromotedPaymentPendingContinue(payload);
  }

 private:
  // The two instances are told apart by address, and callbacks keep references to them, so they
  // must stay in place as members.
  struct ImplInfo {
    const char* name;
    std::unique_ptr<PKITPaymentAPI> api;
    // May turn true long after a first failure, when a later round succeeds.
    bool ready = false;
  };

  void InitImplementation(ImplInfo& impl);
  void OnImplementationInitialized(ImplInfo& impl, EnumBillingInitResult result);
  PKITPaymentAPI& PickAPI() const;

  std::string currency_code;  // empty until both have answered
  ImplInfo impl_native, impl_web;
  std::set<std::string> market_orders;  // that the market has told of
  // Kept after the first call, because an OK can still follow a failure.
  InitHandler init_handler;
  const WebViewSelectionDelegate SelectionDelegate;
};

}  // namespace game

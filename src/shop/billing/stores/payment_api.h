// PaymentAPI is what billing asks of a store, and the further things that some stores can do.
#pragma once

#include <memory>
#include <string>

#include "shop/billing/purchase_request.h"

namespace game {

// Tells a coroutine whether the object that has it is still there.
class Lifeline {
 public:
  using Watch = std::weak_ptr<const bool>;

  Watch Watched() const { return token; }

 private:
  std::shared_ptr<const bool> token = std::make_shared<const bool>();
};

class PaymentAPI {
 public:
  static constexpr const char* LOCAL_PRICE_UNAVAILABLE = "N/A";

  virtual ~PaymentAPI() = default;
  virtual void Init(InitHandler handler) = 0;
  virtual void Purchase(const std::string& sku, const std::string& payload) = 0;
  virtual void Consume(const PurchaseRequest& request, const ConsumptionHandler& handler) {
    handler(request, ConsumptionResult::Success);
  }
  virtual std::string GetLocalizedPrice(const std::string& /*sku*/) const { return LOCAL_PRICE_UNAVAILABLE; }
  virtual bool TakesUsdPrices() const { return false; }  // exactly those of the game's tables

  PurchaseHandler OnPurchased;  // every payment that the store reports, asked for or not

 protected:
  void Report(PurchaseRequest request) const {
    if (OnPurchased) OnPurchased(request);
  }
};

class IPromotedPaymentAPI {
 public:
  virtual bool PromotedPaymentPendingExists() const = 0;
  virtual std::string PromotedPaymentPendingGetSKU() const = 0;  // empty: none
  virtual void PromotedPaymentPendingContinue(const std::string& payload) = 0;

 protected:
  ~IPromotedPaymentAPI() = default;
};

class IAPIWithCurrencyInfo {
 public:
  virtual std::string currency() const = 0;

 protected:
  ~IAPIWithCurrencyInfo() = default;
};

class ISKUTransformer {
 public:
  virtual ~ISKUTransformer() = default;
  virtual std::string ToAPISpecificSKU(const std::string& sku) const = 0;
  virtual std::string ToInGameSKU(const std::string& store_sku) const = 0;
};

class IAPIWithTransformableSKU {
 public:
  virtual void SetSKUTransformation(std::shared_ptr<const ISKUTransformer> transformer) = 0;

 protected:
  ~IAPIWithTransformableSKU() = default;
};

}  // namespace game

// PaymentAPIDebug is the store of a desktop. It asks before it sells, as any store does, but no money moves.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "shop/billing/stores/payment_api.h"

namespace game {

class PaymentAPIDebug final : public PaymentAPI, public IPromotedPaymentAPI {
 public:
  // PaymentAPIDebug numbers its orders on from those of earlier runs.
  PaymentAPIDebug(std::function<std::int32_t()> highest_known_order,
                  std::function<std::string(const std::string& sku)> price)
      : highest_known_order(std::move(highest_known_order)), price(std::move(price)) {}

  void Init(InitHandler handler) override { handler(init_result); }
  void Purchase(const std::string& sku, const std::string& payload) override {
    SimulatePurchase(sku, payload).Forget();
  }

  bool TakesUsdPrices() const override { return true; }

  bool PromotedPaymentPendingExists() const override { return !debug_promoted_payment_sku.empty(); }
  std::string PromotedPaymentPendingGetSKU() const override { return debug_promoted_payment_sku; }
  void PromotedPaymentPendingContinue(const std::string& payload) override;

  inline static bool asks_first = true;  // tests buy without that
  EnumBillingInitResult init_result = EnumBillingInitResult::OK;
  EnumBillingPaymentResult payment_result = EnumBillingPaymentResult::OK;
  float delay_sec = 0;  // of real time
  std::string debug_promoted_payment_sku;

 private:
  Task<void> SimulatePurchase(std::string sku, std::string payload);
  std::string TransactionId(const std::string& payload);

  const std::function<std::int32_t()> highest_known_order;
  const std::function<std::string(const std::string& sku)> price;
  std::int32_t tx_id = 0;
  Lifeline lifeline;
};

}  // namespace game

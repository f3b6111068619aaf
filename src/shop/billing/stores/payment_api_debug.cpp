#include "shop/billing/stores/payment_api_debug.h"

#include <algorithm>

#include "engine/scene/scene.h"

namespace game {

void PaymentAPIDebug::PromotedPaymentPendingContinue(const std::string& payload) {
  Purchase(std::exchange(debug_promoted_payment_sku, {}), payload);
}

Task<void> PaymentAPIDebug::SimulatePurchase(std::string sku, std::string payload) {
  const Lifeline::Watch alive = lifeline.Watched();
  for (float left = delay_sec; left > 0; left -= Scenes::Get().clock.unscaled_delta) co_await NextFrame{};
  if (alive.expired()) co_return;
  Report({.sku = sku, .payload = payload, .result = payment_result, .transaction_id = TransactionId(payload)});
}

std::string PaymentAPIDebug::TransactionId(const std::string& payload) {
  if (!payload.empty()) return "DEV.ORDR:" + payload;
  tx_id = std::max(tx_id, highest_known_order()) + 1;
  return std::to_string(tx_id);
}

}  // namespace game

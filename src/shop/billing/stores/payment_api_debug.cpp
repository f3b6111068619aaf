/*
 * Plays a store's part without one: it asks the player, waits for the set delay and reports the
 * result through OnPurchased. Promoted and ordinary purchases both run through SimulatePurchase, a
 * coroutine that may outlast the object that started it.
 */
#include "shop/billing/stores/payment_api_debug.h"

#include <algorithm>

#include "common/l.h"
#include "engine/scene/scene.h"
#include "ui/dialogs/ui_message.h"
#include "ui/loading/ui_long_loading_indicator.h"

namespace game {
namespace {

// AskWhetherToBuy counts it as a refusal when another message takes the place of the question.
Task<bool> AskWhetherToBuy(std::string price) {
  // The window's callbacks hold these flags too, so they are shared rather than locals of the
  // coroutine.
  const auto is_closed = std::make_shared<bool>(false), agrees = std::make_shared<bool>(false);
  const auto agree = [agrees] { return *agrees = true; };
  UIMessage::Show(L::T("Игрушечный магазин"),
                  L::T("Настоящий магазин взял бы {0}.\nЗдесь денег <b>не берут</b>!", {price}), L::T("Купить"),
                  {.on_button = agree})
      .AddCloseCb([is_closed] { *is_closed = true; });
  UILongLoadingIndicator::Close();  // it would take the back key
  const auto closed = [is_closed] { return *is_closed; };
  co_await Until{closed};
  co_return *agrees;
}

}  // namespace

void PaymentAPIDebug::PromotedPaymentPendingContinue(const std::string& payload) {
  // The SKU is cleared as it is taken, so the promoted payment stops being pending and can't be
  // continued twice.
  Purchase(std::exchange(debug_promoted_payment_sku, {}), payload);
}

// The strings are taken by value because the caller's may be gone when the coroutine resumes.
Task<void> PaymentAPIDebug::SimulatePurchase(std::string sku, std::string payload) {
  const Lifeline::Watch alive = lifeline.Watched();
  const bool is_bought = !asks_first || co_await AskWhetherToBuy(price(sku));
  // The object may have been destroyed during the wait, so no member is touched before this check,
  // and again after the delay.
  if (alive.expired()) co_return;
  if (!is_bought) co_return Report({.sku = sku, .payload = payload, .result = EnumBillingPaymentResult::CANCELLED});
  for (float left = delay_sec; left > 0; left -= Scenes::Get().clock.unscaled_delta) co_await NextFrame{};
  if (alive.expired()) co_return;
  Report({.sku = sku, .payload = payload, .result = payment_result, .transaction_id = TransactionId(payload)});
}

std::string PaymentAPIDebug::TransactionId(const std::string& payload) {
  if (!payload.empty()) return "DEV.ORDR:" + payload;
  // Goes past both its own last number and the ledger's highest: with 3 and 7 the next order is 8.
  tx_id = std::max(tx_id, highest_known_order()) + 1;
  return std::to_string(tx_id);
}

}  // namespace game

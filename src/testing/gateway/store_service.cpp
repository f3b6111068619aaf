/*
 * Answers billing requests through the delegate, which must be set before products, purchases or
 * receipts are asked for. A purchase ends as the test has set the outcome, and a product request
 * that is held back waits for AnswerProducts. Paid and pending purchases both join the receipts.
 */
#include "testing/gateway/store_service.h"

#include <utility>

#include "shop/billing/billing_configuration.h"
#include "testing/game/running_game.h"

namespace game {

void StoreService::Install(RunningGame& game) {
  game.Set(BillingConfiguration::store_bank, this);
}

void StoreService::DeliverReceipts() {
  // Walks a copy, since a delegate that consumes a receipt while hearing of it erases from the
  // list itself.
  for (const PKITPurchase& receipt : std::vector(receipts)) delegate->OnReceiveSuccessfulPurchase(receipt);
  delegate->OnTransactionsRestoreCompleted();
}

void StoreService::RequestConsumableProducts(const std::vector<std::string>& identifiers) {
  product_requests.push_back(identifiers);
  if (!holds_products_back) AnswerProducts();
}

void StoreService::AnswerProducts() {
  std::vector<PKITProduct> products;
  for (const std::string& identifier : product_requests.back()) products.push_back({identifier, "4,99 €", currency});
  delegate->OnReceiveProductsResponse(products);
}

void StoreService::Purchase(const std::string& identifier, const std::string& developer_payload) {
  PKITPurchase purchase{identifier, "order-" + std::to_string(++orders), developer_payload};
  if (outcome == Outcome::Cancelled) return delegate->OnReceiveCancelledPurchase(purchase);
  if (outcome == Outcome::Refused) {
    purchase.error = refusal;
    return delegate->OnReceiveFailedPurchase(purchase);
  }
  // Stored before the delegate hears of it, so that a consumption reported from inside the
  // callback finds the receipt. PaidUnheard calls nobody: the purchase surfaces with the next
  // DeliverReceipts.
  receipts.push_back(purchase);
  if (outcome == Outcome::Pending) delegate->OnReceivePendingPurchase(purchase);
  if (outcome == Outcome::Paid) delegate->OnReceiveSuccessfulPurchase(purchase);
}

void StoreService::NotifyConsumed(const std::string& identifier, const std::string& order_id) {
  if (!hears_of_consumption) return;
  std::erase_if(receipts, [&](const PKITPurchase& receipt) {
    return receipt.product_identifier == identifier && receipt.order_id == order_id;
  });
}

void StoreService::ProceedWithPromotion(const std::string& developer_payload) {
  // Needs a promotion to be set; it is cleared before the purchase runs, so callbacks no longer
  // see it.
  Purchase(*std::exchange(promotion, std::nullopt), developer_payload);
}

}  // namespace game

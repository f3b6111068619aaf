/*
 * Loads one bank's products for the shop and passes its purchase news on to billing. Init waits
 * for the publisher's bridge, registers with the bank, asks whether it is available and then
 * requests the products batch by batch; the answer to the last batch gives the init handler its
 * OK. While init_handler is set, a refusal, an error or a silence starts a new round after a
 * delay. Purchases return through the delegate methods, which put them into the game's terms and
 * hand them to Report.
 */
#include "shop/billing/stores/pkit_payment_api.h"

#include "core/text/format.h"
#include "services/publisher/pkit_bridge.h"
#include "shop/billing/billing.h"

namespace game {

void PKITPaymentAPI::Init(InitHandler handler) {
  init_handler = std::move(handler);
  Billing::logger->Debug("[PKITPaymentAPI] Init begin...");
  ConnectToBank().Forget();
}

Task<void> PKITPaymentAPI::ConnectToBank() {
  // The object may be destroyed while the coroutine waits, so expired() is tested before any
  // member is read, also within this condition.
  const Lifeline::Watch alive = lifeline.Watched();
  while (!alive.expired() && !pkit.IsInitialized()) co_await NextFrame{};
  if (alive.expired()) co_return;
  bank.SetDelegate(this);
  bank.EnableAutomaticRestoring();
  AskBank();
}

void PKITPaymentAPI::AskBank() {
  knows_availability = false;
  // The timer starts before the bank is asked, because the answer may come within the call.
  // Started afterwards, it would take the newest number and treat an answered question as open.
  AwaitAnswer().Forget();
  bank.CheckAvailability([this](bool is_available) { OnBankAvailability(is_available); });
}

void PKITPaymentAPI::OnBankAvailability(bool is_available) {
  // Only the first answer of a round counts. A second one would refill pending_skus and request
  // the products again.
  if (std::exchange(knows_availability, true)) return;
  if (!is_available) return Fail(EnumBillingInitResult::ERR_DISABLED);
  // A round that failed halfway leaves SKUs behind; the new round starts over with the full list.
  pending_skus.clear();
  for (const std::string& sku : skus) pending_skus.push_back(ToAPISKU(sku));
  RequestProducts();
}

// Fail answers, and asks the bank again later: the shop tells players who come meanwhile that it will soon be open.
void PKITPaymentAPI::Fail(EnumBillingInitResult result) {
  // Raising the number makes a timer that is still running for the failed question end without a
  // second failure. has_failed is not reset, so after one Init the handler hears at most one
  // failure and then one OK.
  ++questions;
  if (!std::exchange(has_failed, true)) init_handler(result);
  AskBankLater().Forget();
}

Task<void> PKITPaymentAPI::AskBankLater() {
  const Lifeline::Watch alive = lifeline.Watched();
  co_await Seconds{SECONDS_TO_NEXT_TRY};
  // A late answer may have completed the loading during the delay; init_handler is then empty and
  // no new round is needed.
  if (!alive.expired() && init_handler) AskBank();
}

// AwaitAnswer takes silence for a failure: an answer can be lost together with the network.
Task<void> PKITPaymentAPI::AwaitAnswer() {
  const Lifeline::Watch alive = lifeline.Watched();
  // If availability is question 1 and the products are question 2, timer 1 wakes, finds 2 and does
  // nothing. Without any answer it still finds 1 and fails the round.
  const std::uint32_t question = ++questions;
  co_await Seconds{LONGEST_WAIT};
  if (!alive.expired() && init_handler && question == questions) Fail(EnumBillingInitResult::ERR_NO_ITEMS);
}

void PKITPaymentAPI::RequestProducts() {
  std::vector<std::string> batch;
  // SKUs are taken from the back, so 250 of them go out as 100, 100 and 50, the last ones first.
  // An empty list still sends one empty request, whose answer completes the loading.
  for (; !pending_skus.empty() && batch.size() < PRODUCTS_IN_A_REQUEST; pending_skus.pop_back())
    batch.push_back(pending_skus.back());
  AwaitAnswer().Forget();
  bank.RequestConsumableProducts(batch);
}

void PKITPaymentAPI::OnReceiveProductsResponse(const std::vector<PKITProduct>& valid_products) {
  for (const PKITProduct& product : valid_products) products[product.identifier] = product;
  if (!init_handler) return;
  // An answer may hold no valid products; front() would then be undefined, and the currency of an
  // earlier batch stays.
  if (!valid_products.empty()) currency_code = valid_products.front().currency_code;
  if (!pending_skus.empty()) return RequestProducts();
  is_ready = true;
  // The handler is emptied before it is called, so a repeated answer only updates products.
  // is_ready is set first, so the handler can already ask for a promotion.
  std::exchange(init_handler, nullptr)(EnumBillingInitResult::OK);
}

void PKITPaymentAPI::OnReceiveProductsError(const PKITError& error) {
  Billing::logger->Error(Format("[PKITPaymentAPI] onReceiveProductsError {0} ({1})",
                                {error.description, HumanReadableDescription(error)}));
  if (init_handler) Fail(EnumBillingInitResult::ERR_NO_ITEMS);
}

void PKITPaymentAPI::Purchase(const std::string& sku, const std::string& payload) {
  const std::string store_sku = ToAPISKU(sku);
  Billing::logger->Debug("[PKITPaymentAPI] Purchase sku=" + store_sku + " payload=" + payload);
  bank.Purchase(store_sku, payload);
}

void PKITPaymentAPI::OnReceiveSuccessfulPurchase(const PKITPurchase& purchase) {
  Billing::logger->Debug("[PKITPaymentAPI] OnReceiveSuccessfulPurchase" + purchase.ToString());
  PurchaseRequest request = MakeRequest(purchase, EnumBillingPaymentResult::OK);
  request.payload = purchase.developer_payload;
  Report(std::move(request));
}

void PKITPaymentAPI::OnReceiveFailedPurchase(const PKITPurchase& purchase) {
  // A failed purchase may carry no error; a default one stands in so that there is still a result
  // to report.
  PurchaseRequest request = MakeRequest(purchase, ToBillingResult(purchase.error.value_or(PKITError())));
  request.runtime_info->error_message = HumanReadableDescription(purchase.error);
  Billing::logger->Error(Format("[PKITPaymentAPI] OnReceiveFailedPurchase, {0}, order id '{1}', payload '{2}'",
                                {request.runtime_info->error_message, purchase.order_id, purchase.developer_payload}));
  Report(std::move(request));
}

void PKITPaymentAPI::OnReceiveCancelledPurchase(const PKITPurchase& purchase) {
  Billing::logger->Debug("[PKITPaymentAPI] OnReceiveCancelledPurchase" + purchase.ToString());
  Report(MakeRequest(purchase, EnumBillingPaymentResult::CANCELLED));
}

void PKITPaymentAPI::OnReceivePendingPurchase(const PKITPurchase& purchase) {
  Billing::logger->Debug("[PKITPaymentAPI] OnReceivePendingPurchase" + purchase.ToString());
  Report(MakeRequest(purchase, EnumBillingPaymentResult::PENDING));
}

void PKITPaymentAPI::OnTransactionsRestoreCompleted() {
  Billing::logger->Debug("[PKITPaymentAPI] OnTransactionsRestoreCompleted");
}

// Product names are turned back into the game's spelling here, so the listeners of Report need not
// know the store's.
PurchaseRequest PKITPaymentAPI::MakeRequest(const PKITPurchase& purchase, EnumBillingPaymentResult result) const {
  return {.sku = ToGameSKU(purchase.product_identifier),
          .result = result,
          .transaction_id = purchase.order_id,
          .runtime_info = RuntimeInfo::PKIT()};
}

void PKITPaymentAPI::Consume(const PurchaseRequest& request, const ConsumptionHandler& handler) {
  Billing::logger->Debug("[PKITPaymentAPI] Consume " + request.ToString());
  bank.NotifyConsumed(ToAPISKU(request.sku), request.transaction_id);
  // Success is reported right after the bank has been notified, without waiting for a reply.
  handler(request, ConsumptionResult::Success);
}

std::string PKITPaymentAPI::GetLocalizedPrice(const std::string& sku) const {
  const auto product = products.find(ToAPISKU(sku));
  return product != products.end() ? product->second.localized_price : LOCAL_PRICE_UNAVAILABLE;
}

std::string PKITPaymentAPI::PromotedPaymentPendingGetSKU() const {
  return is_ready ? bank.PendingPromotionProduct().value_or("") : "";
}

std::string PKITPaymentAPI::ToAPISKU(const std::string& sku) const {
  return sku_transformer ? sku_transformer->ToAPISpecificSKU(sku) : sku;
}

std::string PKITPaymentAPI::ToGameSKU(const std::string& store_sku) const {
  return sku_transformer ? sku_transformer->ToInGameSKU(store_sku) : store_sku;
}

}  // namespace game

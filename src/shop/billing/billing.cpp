#include "shop/billing/billing.h"

#include "analytics/analytics_extensions.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/base/error.h"
#include "engine/base/log.h"
#include "shop/billing/payments_history.h"

namespace game {

namespace {

using PaymentStep = EnumBillingPaymentProcessingStep;

}  // namespace

void Billing::Init() {
  api->OnPurchased = [this](PurchaseRequest& request) { OnApiPayment(request).Forget(); };
  api->Init([this](EnumBillingInitResult result) { OnApiInitialized(result); });
}

void Billing::OnApiInitialized(EnumBillingInitResult result) {
  if (result == EnumBillingInitResult::OK) {
    ApiReady = true;
    if (offers->IsReady()) RefreshOffers();  // they were built without the store's prices
  }
  if (OnInitComplete) OnInitComplete(result);
}

void Billing::Purchase(const Offer& offer) {
  processing_log->LogStep(PaymentStep::INITIATED, offer.sku);
  if (IsBusy()) {
    PurchaseRequest refused{.sku = offer.sku, .result = EnumBillingPaymentResult::ERR_BUSY};
    return CompletePurchase(refused);
  }
  // Before the store is ready its answer would wait, and the player with it.
  if (!IsReady() || !IsOfUse(offer.sku)) {
    ApiPurchase = nullptr;  // or the next purchase would pay for the promoted one
    PurchaseRequest refused{.sku = offer.sku, .result = EnumBillingPaymentResult::ERR_ITEM_UNAVAILABLE};
    refused.runtime_info->is_over = IsReady();
    return CompletePurchase(refused);
  }
  if (OnPurchaseInit) OnPurchaseInit(offer);
  sku_in_store = offer.sku;
  LetPlayerGoLater(++purchases).Forget();
  processing_log->LogStep(PaymentStep::PAYLOAD_REQUEST_STARTED);
  ledger.RegisterPaymentIntention(offer, std::bind_front(&Billing::ProceedWithPurchase, this));
}

// No money is taken for what has lost its meaning while its window was open, or isn't sold to this player any more: the
// store may have named another currency meanwhile, whose table has other packs.
bool Billing::IsOfUse(const std::string& sku) const {
  const OfferPtr pack = offers->FindBySKU(sku);
  return pack && (!GetSoldOffer || GetSoldOffer(pack));
}

void Billing::Purchase(const std::string& sku) {
  const OfferPtr offer = offers->FindBySKU(sku);
  if (!offer) throw Error("No offer has the SKU " + sku);
  Purchase(*offer);
}

void Billing::ProceedWithPurchase(EnumBillingPaymentResult result, const std::string& sku,
                                  const std::string& assigned_payload) {
  const ApiPurchaseMethod promoted = std::exchange(ApiPurchase, nullptr);
  if (result != EnumBillingPaymentResult::OK) {
    PurchaseRequest refused{.sku = sku, .payload = assigned_payload, .result = result};
    return CompletePurchase(refused);
  }
  processing_log->SetPayload(assigned_payload);
  processing_log->LogStep(PaymentStep::PAYLOAD_REQUEST_COMPLETE);
  processing_log->LogStep(PaymentStep::SYS_FLOW_STARTED);
  if (promoted)
    promoted(sku, assigned_payload);
  else
    api->Purchase(sku, assigned_payload);
}

// LetPlayerGoLater ends the wait for a store that never answers. If the player has paid after all, the store tells of
// it later, and the goods come then.
Task<void> Billing::LetPlayerGoLater(std::uint32_t purchase) {
  const Lifeline::Watch alive = lifeline.Watched();
  co_await Seconds{LONGEST_WAIT};
  if (alive.expired() || purchase != purchases || !AwaitsStore()) co_return;
  OnApiPayment({.sku = sku_in_store, .result = EnumBillingPaymentResult::PENDING}).Forget();
}

// The store tells of payments that are not settled at every start.
Task<void> Billing::OnApiPayment(PurchaseRequest request) {
  if (request.result == EnumBillingPaymentResult::PENDING && request.sku != sku_in_store) co_return;
  const Lifeline::Watch alive = lifeline.Watched();
  // A failure may name no product: it answers the player, who waits. And nobody sees how a granted order is consumed.
  const auto needs_no_quiet = [&] {
    const bool is_awaited = request.sku.empty() || request.sku == sku_in_store;
    return is_awaited || (request.IsSuccess() && ledger.history.IsGranted(request));
  };
  while (!alive.expired() && !(IsReady() && CanSettle(needs_no_quiet()))) co_await NextFrame{};
  if (alive.expired()) co_return;
  try {
    SettlePayment(request);
  } catch (...) {  // nobody awaits this
    is_settling = false;
    ReportException(std::current_exception(), "Completing a payment");
  }
}

void Billing::SettlePayment(PurchaseRequest& request) {
  request.offer = offers->FindBySKU(request.sku);
  if (request.offer && GetSoldOffer) request.offer = GetSoldOffer(request.offer);
  processing_log->LogStep(PaymentStep::SYS_FLOW_COMPLETE);
  if (request.IsSuccess() && ledger.history.IsGranted(request)) {
    Consume(request);
    if (request.sku != sku_in_store) return;
    // The store still had this order, and gave it to the player in place of a new one. The next attempt will do.
    request.result = EnumBillingPaymentResult::ERR_NOT_READY;
    return CompletePurchase(request);
  }
  if (request.IsSuccess() && !request.offer) return LeaveWithStore(request);
  if (!request.IsSuccess()) return CompletePurchase(request);

  ledger.RegisterPendingPayment(request);
  processing_log->SetOrderId(request.transaction_id);
  CompletePurchase(request);
  Consume(request);
}

// A purchase that is not consumed comes again at every start, until a table says what it buys or the store pays it
// back. The player hears of it once.
void Billing::LeaveWithStore(PurchaseRequest& request) {
  request.result = EnumBillingPaymentResult::ERR_ITEM_UNAVAILABLE;
  request.runtime_info->is_over = true;
  if (request.sku == sku_in_store) return CompletePurchase(request);
  processing_log->LogStep(PaymentStep::ERROR, MakeProcessingLogErrorMessage(request));
}

void Billing::CompletePurchase(PurchaseRequest& request) {
  const bool is_refused = request.result == EnumBillingPaymentResult::ERR_BUSY;  // and the other goes on
  if (!is_refused && (request.sku == sku_in_store || request.sku.empty())) sku_in_store.clear();
  const bool was_settling = std::exchange(is_settling, true);
  if (request.IsSuccess()) {
    ledger.history.UpdatePendingPaymentStatus(request, EnumClientPaymentStatus::VERIFIED);
    processing_log->LogStep(PaymentStep::COMPLETE);
  } else if (request.result == EnumBillingPaymentResult::CANCELLED) {
    processing_log->LogStep(PaymentStep::CANCELLED);
  } else if (request.result != EnumBillingPaymentResult::PENDING) {
    processing_log->LogStep(PaymentStep::ERROR, MakeProcessingLogErrorMessage(request));
  }
  if (OnPurchaseComplete) OnPurchaseComplete(request);
  ledger.OnPaymentComplete(request);
  is_settling = was_settling;
}

std::string Billing::MakeProcessingLogErrorMessage(const PurchaseRequest& request) {
  return Format("{0}: {1}", {StatsName(request.result), request.runtime_info->error_message});
}

void Billing::Consume(const PurchaseRequest& request) {
  if (!SaveGoods()) return logger->Error("Not saved, and left with the store: " + request.ToString());
  processing_log->LogStep(PaymentStep::SYS_CONSUME_STARTED);
  is_settling = true;
  api->Consume(request, std::bind_front(&Billing::FinalizeConsumption, this));
}

void Billing::FinalizeConsumption(const PurchaseRequest& request, ConsumptionResult result) {
  if (OnPurchaseConsumed) OnPurchaseConsumed(request, result);
  is_settling = false;
}

IPromotedPaymentAPI* Billing::PromotedPaymentGetAPI() const {
  auto* const promoted = dynamic_cast<IPromotedPaymentAPI*>(api.get());
  if (!ApiReady)
    logger->Debug("PromotedPaymentGetAPI: query failed, payment API not ready yet");
  else if (IsBusy())
    logger->Debug("PromotedPaymentGetAPI: query failed, billing busy processing another payment");
  else if (!promoted)
    logger->Debug("PromotedPaymentGetAPI: query failed, payment API doesn't support");
  else
    return promoted;
  return nullptr;
}

bool Billing::PromotedPaymentPendingExists() const {
  const IPromotedPaymentAPI* const promoted = PromotedPaymentGetAPI();
  return promoted && promoted->PromotedPaymentPendingExists() &&
         promoted->PromotedPaymentPendingGetSKU() != answered_promotion;
}

bool Billing::PromotedPaymentPendingContinue() {
  IPromotedPaymentAPI* const promoted = PromotedPaymentGetAPI();
  if (!promoted) return false;
  if (!promoted->PromotedPaymentPendingExists()) {
    logger->Debug("PromotedPaymentPendingContinue: no pending promoted payments found");
    return false;
  }
  logger->Debug("PromotedPaymentPendingContinue: a pending promoted payment found, will continue");
  processing_log->LogStep(PaymentStep::PROMOTED_PAYMENT_DETECTED);
  const std::string sku = promoted->PromotedPaymentPendingGetSKU();
  answered_promotion = sku;
  if (!offers->FindBySKU(sku)) {
    PurchaseRequest refused{.sku = sku, .result = EnumBillingPaymentResult::ERR_ITEM_UNAVAILABLE};
    CompletePurchase(refused);
    return true;
  }
  ApiPurchase = [promoted](const std::string&, const std::string& payload) {
    promoted->PromotedPaymentPendingContinue(payload);
  };
  Purchase(sku);
  return true;
}

std::string Billing::ToString() const {
  const PaymentAPI& service = *api;
  const Ledger::PayloadProvider& payload = *ledger.payload;
  return Format("Offers store: {0}\n", {offers->ToString()}) +
         Format("Payments API: {0}\n", {BareName(typeid(service))}) +
         Format("Ledger history: {0}\n", {BareName(typeid(ledger.history))}) +
         Format("Ledger payload: {0}\n", {BareName(typeid(payload))});
}

}  // namespace game

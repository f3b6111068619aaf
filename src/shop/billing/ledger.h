// Ledger gives each purchase the payload that travels with it, and keeps the history up to date.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "shop/billing/purchase_request.h"

namespace game {

class PaymentsHistory;

class Ledger {
 public:
  using RegistrationDelegate =
      std::function<void(EnumBillingPaymentResult result, const std::string& sku, const std::string& payload)>;

  // Decides which payload a purchase carries, and hears of each outcome, failures included.
  class PayloadProvider {
   public:
    virtual ~PayloadProvider() = default;
    // The callback may run before this returns, as it does in LedgerPayloadDebug, so whatever it
    // relies on must be ready before the call.
    virtual void RetrievePayload(const Offer& offer, RegistrationDelegate callback) = 0;
    virtual void OnPaymentComplete(const PurchaseRequest& request) = 0;
  };

  // Takes over the provider but only borrows the history, which must outlive the ledger.
  Ledger(PaymentsHistory& history, std::unique_ptr<PayloadProvider> payload)
      : payload(std::move(payload)), history(history) {}

  void RegisterPaymentIntention(const Offer& offer, RegistrationDelegate callback);
  void RegisterPendingPayment(const PurchaseRequest& request);
  void OnPaymentComplete(const PurchaseRequest& request);

  std::unique_ptr<PayloadProvider> payload;
  PaymentsHistory& history;
};

// Answers at once with the values in its fields. Setting debug_result to an error stages a
// registration that fails.
class LedgerPayloadDebug final : public Ledger::PayloadProvider {
 public:
  void RetrievePayload(const Offer& offer, Ledger::RegistrationDelegate callback) override {
    callback(debug_result, offer.sku, debug_payload);
  }
  void OnPaymentComplete(const PurchaseRequest&) override {}

  std::string debug_payload;
  EnumBillingPaymentResult debug_result = EnumBillingPaymentResult::OK;
};

}  // namespace game

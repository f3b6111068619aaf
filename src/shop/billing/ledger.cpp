/*
 * Passes purchases on to the payload provider and the payment history, from the intention through
 * the pending row to the outcome.
 */
#include "shop/billing/ledger.h"

#include "shop/billing/payments_history.h"

namespace game {

void Ledger::RegisterPaymentIntention(const Offer& offer, RegistrationDelegate callback) {
  payload->RetrievePayload(offer, std::move(callback));
}

void Ledger::RegisterPendingPayment(const PurchaseRequest& request) {
  history.SavePendingPayment(request);
}

void Ledger::OnPaymentComplete(const PurchaseRequest& request) {
  payload->OnPaymentComplete(request);
  // A success completes the pending row; a failure just records its result.
  if (request.IsSuccess())
    history.CompletePendingPayment(request);
  else
    history.UpdateBillingResultInPayment(request);
}

}  // namespace game

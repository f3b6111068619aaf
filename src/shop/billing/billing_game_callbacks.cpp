/*
 * Turns what billing reports about a purchase into changes of the player's state, windows and
 * events. The start of a purchase raises the loading indicator and its result takes it down. A
 * success then passes through the grant, which completes the request, adds the goods, marks the
 * payment in the history and shows the result. OnPurchase fires last, so its listeners meet goods
 * that are already given.
 */
#include "shop/billing/billing_game_callbacks.h"

#include "analytics/analytics_extensions.h"
#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/platform.h"
#include "progression/inventory/inventory.h"
#include "progression/rewards/conditional_rewards.h"
#include "shop/billing/billing.h"
#include "shop/billing/payments_history.h"
#include "shop/offers.h"
#include "shop/results/billing_result_base.h"
#include "ui/loading/ui_long_loading_indicator.h"

namespace game {

void BillingGameCallbacks::OnBillingPurchaseInit(const Offer& offer) {
  UILongLoadingIndicator::Show(!Platform::IsiOS()).Forget();
  OnPurchaseIntention(offer);
}

void BillingGameCallbacks::OnBillingPurchase(PurchaseRequest& request) {
  const bool player_waits = G::self->billing->AwaitsStore();  // for another payment than this
  if (!player_waits) UILongLoadingIndicator::Close();
  // This save runs before the grant, so the goods are not in it and depend on a later one.
  G::self->SaveStateLocal();
  if (request.IsSuccess())
    OnBillingSuccess(request);
  else if (!player_waits || request.result != EnumBillingPaymentResult::ERR_BUSY)  // or else it was a second tap
    UIBillingResultBase::Show(request);
  OnPurchase(request);
}

void BillingGameCallbacks::OnPaymentRestored(PurchaseRequest& request) {
  OnBillingSuccess(request);
  OnPurchase(request);
}

// OnBillingSuccess grants the purchase before it is saved, together with what offers make of it: steps, tickets and
// time are goods, too.
void BillingGameCallbacks::OnBillingSuccess(PurchaseRequest& request) {
  G& root = *G::self;
  request.special_offer_rewards = root.special_offers->GetRewardsForPurchase(*request.offer);
  request.granted = request.GetRewards();
  // The payment event stays open while the goods are added, so that they are recorded as received
  // with this payment.
  GameAnalytics::EventBegin(GameAnalytics::MakePaymentEvent(request));
  root.player_inventory->Add(*request.granted);
  root.conditional_rewards->TryApplyBillingPaymentReward(request);
  root.billing_history->MarkGranted(request);
  GameAnalytics::EventCommit();
  UIBillingResultBase::Show(request);
  root.billing->processing_log->LogStep(EnumBillingPaymentProcessingStep::REWARD_GRANTED);
}

void BillingGameCallbacks::OnBillingPurchaseConsumed(const PurchaseRequest&, ConsumptionResult result) {
  // A failed consumption changes nothing here and needs no save.
  if (result == ConsumptionResult::Success) G::self->SaveStateAsync().Forget();
}

}  // namespace game

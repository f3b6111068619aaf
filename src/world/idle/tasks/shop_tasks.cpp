/*
 * Finishes purchases and rewards that were begun outside of the game. GrantOfferwallRewards claims
 * a pending reward and proceeds when the claim calls back. For promoted purchases, OnGameResumed
 * opens a span of time in which Poll may look, and the step itself then continues the payment and
 * waits for the purchase event.
 */
#include "world/idle/tasks/shop_tasks.h"

#include "common/g.h"
#include "engine/scene/scene.h"
#include "shop/ads/offerwall/offerwall_rewards_storage.h"
#include "shop/ads/rewarded_ads_util.h"
#include "shop/billing/billing.h"
#include "shop/billing/billing_game_callbacks.h"
#include "shop/offers.h"

namespace game {
namespace {

constexpr double PROMOTED_POLLING_SECONDS = 10;

}  // namespace

bool GrantOfferwallRewards::CanRun() {
  return G::self->offerwall_rewards->HasPendingReward();
}

void GrantOfferwallRewards::Run() {
  RewardedAdsUtil::ClaimOfferwallReward(ProceedLater());
}

bool HandlePendingPromotedIAP::Poll() {
  // The first poll passes whatever the time is. After a return at 100 seconds, later polls pass
  // until 110; after the start the limit is 0, so only the first one does.
  if (polled_once && Scenes::Get().clock.real_time > polling_until) return false;
  polled_once = true;
  if (!G::self->billing->PromotedPaymentPendingExists()) return false;
  // A purchase has been found, so the span is closed and later polls stop at the time check.
  polling_until = 0;
  return true;
}

void HandlePendingPromotedIAP::OnGameResumed() {
  polling_until = Scenes::Get().clock.real_time + PROMOTED_POLLING_SECONDS;
  polled_once = false;
  G::self->billing->ForgetPromotedPayment();
}

bool HandlePendingPromotedIAP::CanRun() {
  return G::self->billing->PromotedPaymentPendingExists();
}

void HandlePendingPromotedIAP::Run() {
  // Subscribes before the payment continues, so that a purchase reported during that call is not
  // missed.
  on_purchase = BillingGameCallbacks::OnPurchase.Subscribe([this](const PurchaseRequest&) { Proceed(); });
  if (!G::self->billing->PromotedPaymentPendingContinue()) Proceed();
}

void HandlePendingPromotedIAP::deinit() {
  EnterIdleTask::deinit();
  // The handler captures this and must not be called once the step has ended.
  on_purchase.Leave();
}

}  // namespace game

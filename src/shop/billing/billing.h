// Billing runs one purchase at a time, from the player's tap to the grant of the goods and the consumption of the
// store's item. Payments that the store reports by itself take the same way. It lives as long as the program.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/base/task.h"
#include "shop/billing/billing_log.h"
#include "shop/billing/ledger.h"
#include "shop/billing/offers_store.h"
#include "shop/billing/stores/payment_api.h"
#include "shop/billing/user_dossier.h"

namespace game {

class Billing {
 public:
  static constexpr float LONGEST_WAIT = 180;  // seconds; the store's own dialogs take some of them

  using ApiPurchaseMethod = std::function<void(const std::string& sku, const std::string& payload)>;

  Billing(std::unique_ptr<PaymentAPI> api, Ledger ledger, UserDossier user, std::unique_ptr<OffersStore> offers)
      : api(std::move(api)), ledger(std::move(ledger)), user(std::move(user)), offers(std::move(offers)) {}

  void Init();
  void RefreshOffers() { offers->Init(*api, user); }
  void WithdrawOffers() { offers->Clear(); }  // payments wait from now on, while there is no player to give them to
  bool IsReady() const { return ApiReady && offers->IsReady(); }
  bool IsBusy() const { return AwaitsStore() || is_settling; }
  bool AwaitsStore() const { return !sku_in_store.empty(); }  // the player is buying

  void Purchase(const Offer& offer);
  void Purchase(const std::string& sku);  // throws for one that is not on sale

  // Purchases that the player has begun in the store. Each is taken up once; the store keeps those that are refused.
  bool PromotedPaymentPendingExists() const;
  bool PromotedPaymentPendingContinue();
  void ForgetPromotedPayment() { answered_promotion.clear(); }  // the player may have begun it again

  std::string ToString() const;

  inline static std::unique_ptr<Logger> logger = std::make_unique<NullLogger>();

  std::unique_ptr<IProcessingLog> processing_log = std::make_unique<NullProcessingLog>();
  const std::unique_ptr<PaymentAPI> api;
  Ledger ledger;
  UserDossier user;
  const std::unique_ptr<OffersStore> offers;

  PurchaseHandler OnPurchaseComplete;  // once for each attempt, however it has ended
  PurchaseInitHandler OnPurchaseInit;
  InitHandler OnInitComplete;
  ConsumptionHandler OnPurchaseConsumed;

  // The store is the only other place that knows of a payment, so it must not forget a payment before that is saved.
  std::function<bool(bool player_waits)> CanSettle;       // payments wait until then; nobody waits for a late one
  std::function<bool()> SaveGoods;                        // whether they are on the disk
  std::function<OfferPtr(const OfferPtr&)> GetSoldOffer;  // what a payment for this pack buys; none: nothing any more

 private:
  bool IsOfUse(const std::string& sku) const;
  void OnApiInitialized(EnumBillingInitResult result);
  void ProceedWithPurchase(EnumBillingPaymentResult result, const std::string& sku,
                           const std::string& assigned_payload);
  Task<void> LetPlayerGoLater(std::uint32_t purchase);
  Task<void> OnApiPayment(PurchaseRequest request);
  void SettlePayment(PurchaseRequest& request);
  void LeaveWithStore(PurchaseRequest& request);
  void CompletePurchase(PurchaseRequest& request);
  void Consume(const PurchaseRequest& request);
  void FinalizeConsumption(const PurchaseRequest& request, ConsumptionResult result);
  IPromotedPaymentAPI* PromotedPaymentGetAPI() const;
  static std::string MakeProcessingLogErrorMessage(const PurchaseRequest& request);

  bool ApiReady = false;
  std::string sku_in_store;        // of the player's purchase, until the store has answered; empty: there is none
  std::uint32_t purchases = 0;     // that the player has begun
  std::string answered_promotion;  // of which the player has heard
  bool is_settling = false;        // a payment is being granted or consumed
  ApiPurchaseMethod ApiPurchase;   // in place of the service's Purchase, for one promoted payment
  Lifeline lifeline;
};

}  // namespace game

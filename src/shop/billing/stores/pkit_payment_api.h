// PKITPaymentAPI sells through one bank of the publisher's services. The store and the web market differ in nothing
// else.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "shop/billing/stores/payment_api.h"
#include "shop/billing/stores/pkit_bank.h"

namespace game {

class PKITBridge;

// The bridge and the bank are held by reference and must outlive this object. The delegate
// interface is inherited privately: its callbacks are meant for the bank, not for the users of the
// class.
class PKITPaymentAPI final : public PaymentAPI,
                             public IPromotedPaymentAPI,
                             public IAPIWithCurrencyInfo,
                             public IAPIWithTransformableSKU,
                             private IPKITBankDelegate {
 public:
  // 101 SKUs already need two requests, sent one after the other.
  static constexpr std::size_t PRODUCTS_IN_A_REQUEST = 100;
  // A bank that refuses is asked again after 30 seconds; one that stays silent, after 60, the wait
  // and the delay together.
  static constexpr float SECONDS_TO_NEXT_TRY = 30, LONGEST_WAIT = 30;

  PKITPaymentAPI(const PKITBridge& pkit, IPKITBank& bank, std::vector<std::string> skus)
      : skus(std::move(skus)), pkit(pkit), bank(bank) {}
  // The bank may outlive this object and must not call a destroyed delegate.
  ~PKITPaymentAPI() override { bank.SetDelegate(nullptr); }

  void Init(InitHandler handler) override;
  void Purchase(const std::string& sku, const std::string& payload) override;
  void Consume(const PurchaseRequest& request, const ConsumptionHandler& handler) override;
  std::string GetLocalizedPrice(const std::string& sku) const override;
  std::string currency() const override { return currency_code; }
  // Set this before Init: products are requested and stored under the transformed names, so a
  // later change would make price lookups miss.
  void SetSKUTransformation(std::shared_ptr<const ISKUTransformer> transformer) override {
    sku_transformer = std::move(transformer);
  }

  // Until the products are loaded both promotion queries report nothing, even if the bank already
  // holds a promotion.
  bool PromotedPaymentPendingExists() const override { return is_ready && bank.PendingPromotionProduct(); }
  std::string PromotedPaymentPendingGetSKU() const override;
  void PromotedPaymentPendingContinue(const std::string& payload) override { bank.ProceedWithPromotion(payload); }

 private:
  Task<void> ConnectToBank();
  void AskBank();
  void OnBankAvailability(bool is_available);
  void RequestProducts();
  void Fail(EnumBillingInitResult result);
  Task<void> AskBankLater();
  Task<void> AwaitAnswer();

  void OnReceiveProductsResponse(const std::vector<PKITProduct>& valid_products) override;
  void OnReceiveProductsError(const PKITError& error) override;
  void OnReceiveSuccessfulPurchase(const PKITPurchase& purchase) override;
  void OnReceiveFailedPurchase(const PKITPurchase& purchase) override;
  void OnReceivePendingPurchase(const PKITPurchase& purchase) override;
  void OnReceiveCancelledPurchase(const PKITPurchase& purchase) override;
  void OnTransactionsRestoreCompleted() override;

  PurchaseRequest MakeRequest(const PKITPurchase& purchase, EnumBillingPaymentResult result) const;
  std::string ToAPISKU(const std::string& sku) const;
  std::string ToGameSKU(const std::string& store_sku) const;

  // While it is set, failures lead to new rounds; the OK empties it and so ends them.
  InitHandler init_handler;  // until the bank has given its products
  const std::vector<std::string> skus;
  std::vector<std::string> pending_skus;  // in the bank's spelling, not asked for yet
  // The keys are the bank's identifiers, so a lookup by the game's SKU has to pass through
  // ToAPISKU.
  std::map<std::string, PKITProduct> products;
  std::string currency_code;  // empty until the bank has named it
  const PKITBridge& pkit;
  IPKITBank& bank;
  std::shared_ptr<const ISKUTransformer> sku_transformer;
  // Fail raises it as well, so a timer may only compare it for equality with the number it has
  // saved.
  std::uint32_t questions = 0;  // to the bank, so far
  // Cleared at the start of each round.
  bool knows_availability = false;
  bool has_failed = false;
  bool is_ready = false;
  // Declared last and therefore destroyed first, so the watches expire before the other members
  // are gone.
  Lifeline lifeline;
};

}  // namespace game

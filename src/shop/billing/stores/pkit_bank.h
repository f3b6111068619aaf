// The game's view of a bank of the publisher's services: the device's store, or the web market. All answers come on the
// main thread.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "records/save/shop_enums.h"

namespace game {

struct PKITError {
  static constexpr const char* OWN_DOMAIN = "pkit.bank";

  enum Code : std::int32_t {
    InnerError = 1,
    PurchasesUnavailableForUser = 2,
    InvalidProductIdentifier = 3,
    DiscountSignatureRequestFailed = 4,
    ServerUnreachable = 6,
  };

  std::string domain = OWN_DOMAIN;
  std::int32_t code = InnerError;
  std::string description;
};

EnumBillingPaymentResult ToBillingResult(const PKITError& error);
std::string HumanReadableDescription(const std::optional<PKITError>& error);
std::string PKITErrorName(const std::string& domain, std::int32_t code);

struct PKITProduct {
  std::string identifier, localized_price, currency_code;
};

struct PKITPurchase {
  std::string ToString() const { return " " + product_identifier + " '" + order_id + "'"; }

  std::string product_identifier;
  std::string order_id;  // empty without a transaction
  std::string developer_payload;
  std::optional<PKITError> error;
};

class IPKITBankDelegate {
 public:
  virtual void OnReceiveProductsResponse(const std::vector<PKITProduct>& valid_products) = 0;
  virtual void OnReceiveProductsError(const PKITError& error) = 0;
  virtual void OnReceiveSuccessfulPurchase(
      const PKITPurchase& purchase) = 0;  // again at each start until it is consumed
  virtual void OnReceiveFailedPurchase(const PKITPurchase& purchase) = 0;
  virtual void OnReceivePendingPurchase(const PKITPurchase& purchase) = 0;  // accepted, and not settled yet
  virtual void OnReceiveCancelledPurchase(const PKITPurchase& purchase) = 0;
  virtual void OnTransactionsRestoreCompleted() = 0;

 protected:
  ~IPKITBankDelegate() = default;
};

class IPKITBank {
 public:
  virtual void SetDelegate(IPKITBankDelegate* delegate) = 0;  // none: nothing is answered any more
  virtual void EnableAutomaticRestoring() = 0;
  virtual void CheckAvailability(std::function<void(bool)> answer) = 0;
  virtual void RequestConsumableProducts(const std::vector<std::string>& identifiers) = 0;
  virtual void Purchase(const std::string& identifier, const std::string& developer_payload) = 0;
  virtual void NotifyConsumed(const std::string& identifier, const std::string& order_id) = 0;
  virtual std::optional<std::string> PendingPromotionProduct() const = 0;
  virtual void ProceedWithPromotion(const std::string& developer_payload) = 0;

 protected:
  ~IPKITBank() = default;
};

}  // namespace game

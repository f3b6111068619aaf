// Buying with money: the store, what was bought, and what that says of the player.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "common/settings.h"
#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "records/offers/base_enums.h"
#include "records/save/shop_enums.h"
#include "records/shared/shared.h"
#include "records/shop/billing_enums.h"

namespace game {

class PaymentsHistory {  // stub: the payments made on this device
 public:
  std::string GetSKUByOrderId(const std::string& /*store_order_id*/) const {
    return {};
  }  // the product that was bought
  std::uint32_t GetTimeSinceLastPayment() const { return 0; }
  std::int32_t GetPaymentsCount() const { return 0; }
  std::uint32_t GetGrossPaymentsSum() const { return 0; }
  std::uint32_t GetLatestPaymentsSum(std::uint32_t /*after*/, std::uint32_t /*before*/) const { return 0; }
};

class RFMBasedOnSpecialOffersPool {};  // stub: how players are sorted by what they pay
class UserRFM {
 public:
  static constexpr std::int32_t NEVER_PAID = INT32_MIN;

  virtual ~UserRFM() = default;
  // stub: what the payments say
  virtual EnumPlayerRFMCategory GetCategory() const { return EnumPlayerRFMCategory::Uncategorized; }
  virtual std::int32_t GetTimeSinceMostRecentPayment() const { return NEVER_PAID; }  // seconds
  virtual std::int32_t GetTotalPaymentsCount() const { return 0; }
  virtual std::int32_t GetGrossPaymentsSum() const { return 0; }
};
class UserRFMHistoryBased final : public UserRFM {
 public:
  UserRFMHistoryBased(PaymentsHistory&, std::function<std::uint32_t()> /*clock*/, RFMBasedOnSpecialOffersPool) {}
};

class OffersStore {
 public:
  EnumBillingTableGrade GetTableGrade() const { return EnumBillingTableGrade::UNKNOWN; }  // stub: of the bank's table
};

// Billing's view of the player.
class UserDossier {
 public:
  std::string GetUserCountry() const { return {}; }  // stub: remembers what the last geo lookup found
  std::string GetUserCurrency() const { return Settings::BILLING_DEFAULT_CURRENCY; }  // stub: asks stores that know it
};

class Billing {
 public:
  bool IsReady() const { return false; }                       // stub: the store has answered
  bool PromotedPaymentPendingExists() const { return false; }  // stub: a purchase that began in the store
  void PromotedPaymentPendingContinue() {}                     // stub: the same
  void Init() {}                                               // stub: the device's store
  void RefreshOffers() {}                                      // stub: the same

  OffersStore offers;
  UserDossier user;
  bool busy = false;  // stub: with a purchase
};

struct BillingConfiguration {
  static std::unique_ptr<PaymentsHistory> CreateHistory() { return std::make_unique<PaymentsHistory>(); }
  static std::unique_ptr<Billing> Configure(PaymentsHistory&) {
    return std::make_unique<Billing>();
  }  // stub: the store
};

class Offer;  // stub: what the store sells

struct PurchaseRequest {  // stub: the product, its receipt
  EnumBillingPaymentResult result{};
  std::vector<ItemAmount> rewards;
};

struct BillingGameCallbacks {
  inline static Event<> OnInit;                            // stub: raised when the store has answered
  inline static Event<const PurchaseRequest&> OnPurchase;  // stub: raised when a purchase has ended
};

}  // namespace game

// Buying with money: the store, what was bought, and what that says of the player.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "common/settings.h"
#include "engine/base/engine_ns.h"
#include "engine/base/event.h"

namespace game {

class PaymentsHistory {  // stub: the payments made on this device
 public:
  std::string GetSKUByOrderId(const std::string& /*store_order_id*/) const {
    return {};
  }  // the product that was bought
};

class RFMBasedOnSpecialOffersPool {};  // stub: how players are sorted by what they pay
class UserRFM {
 public:
  virtual ~UserRFM() = default;
};
class UserRFMHistoryBased final : public UserRFM {
 public:
  UserRFMHistoryBased(PaymentsHistory&, std::function<std::uint32_t()> /*clock*/, RFMBasedOnSpecialOffersPool) {}
};

// Billing's view of the player.
class UserDossier {
 public:
  std::string GetUserCountry() const { return {}; }  // stub: remembers what the last geo lookup found
  std::string GetUserCurrency() const { return Settings::BILLING_DEFAULT_CURRENCY; }  // stub: asks stores that know it
};

class Billing {
 public:
  void Init() {}           // stub: the device's store
  void RefreshOffers() {}  // stub: the same

  UserDossier user;
};

struct BillingConfiguration {
  static std::unique_ptr<PaymentsHistory> CreateHistory() { return std::make_unique<PaymentsHistory>(); }
  static std::unique_ptr<Billing> Configure(PaymentsHistory&) {
    return std::make_unique<Billing>();
  }  // stub: the store
};

struct BillingGameCallbacks {
  inline static Event<> OnInit;  // stub: raised when the store has answered
};

}  // namespace game

// PurchaseRequest is one attempt to buy, as it has ended.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "common/settled_items.h"
#include "records/save/shop_enums.h"
#include "records/shop/payments_enums.h"
#include "shop/billing/offer.h"

namespace game {

using PurchaseFlowCallback = std::function<void(const SettledItems& rewards)>;

struct RuntimeInfo {
  static std::shared_ptr<RuntimeInfo> PKIT();

  bool processed_via_pkit = false;
  PurchaseFlowCallback user_args;  // for when the player has seen the goods
  std::string error_message;       // the payment service's
  bool is_over = false;            // what was on sale has lost its meaning meanwhile
  SettledItems ticket_gifts;       // what a ticket among the goods has brought
};

struct PurchaseRequest {
  using SpecialOfferRewards = std::vector<std::pair<std::uint32_t, std::vector<ItemAmount>>>;  // by the offers' ids

  bool IsSuccess() const { return result == EnumBillingPaymentResult::OK; }
  SettledItems GetRewards() const;  // the offer's and then the extras, with booster boxes opened
  std::string ToString() const;

  std::string sku;
  std::string payload;  // from the ledger, and back from the store
  EnumBillingPaymentResult result = EnumBillingPaymentResult::OK;
  std::string transaction_id;  // the store's order id; may be empty
  OfferPtr offer;              // none for a product that is not on sale
  std::shared_ptr<RuntimeInfo> runtime_info = std::make_shared<RuntimeInfo>();  // copies share it
  SpecialOfferRewards special_offer_rewards;
  // `granted` keeps the rewards as they were given. They can't be worked out later, for some are only for players who
  // lack them.
  std::optional<SettledItems> granted;
};

enum class ConsumptionResult : std::int32_t { Success = 0, Error = 1 };

using InitHandler = std::function<void(EnumBillingInitResult)>;
using PurchaseHandler = std::function<void(PurchaseRequest&)>;
using PurchaseInitHandler = std::function<void(const Offer&)>;
using ConsumptionHandler = std::function<void(const PurchaseRequest&, ConsumptionResult)>;

namespace BillingGameExtensions {

inline void SetPurchaseFlowCompletionCallback(const PurchaseRequest& request, PurchaseFlowCallback callback) {
  request.runtime_info->user_args = std::move(callback);
}

// Takes it out, so that it runs once however many windows show the purchase.
inline PurchaseFlowCallback GetPurchaseFlowCompletionCallback(const PurchaseRequest& request) {
  return std::exchange(request.runtime_info->user_args, nullptr);
}

}  // namespace BillingGameExtensions

}  // namespace game

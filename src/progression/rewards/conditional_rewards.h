// Extra rewards for what the player does while an event runs.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "records/shared/shared.h"

namespace game {

class Offer;
struct PurchaseRequest;

class ConditionalRewards {  // stub: its records, and all but payments
 public:
  using Rewards = std::optional<std::vector<ItemAmount>>;

  Rewards TryGetBillingPaymentReward(const Offer&) const { return {}; }
  Rewards TryApplyBillingPaymentReward(const PurchaseRequest&) { return {}; }
  Rewards TryDequeueBillingPaymentAppliedReward(const std::string& /*transaction_id*/) { return {}; }
};

}  // namespace game

/*
 * Works out the goods that a purchase brings and puts the request into one line of text.
 */
#include "shop/billing/purchase_request.h"

#include "analytics/analytics_extensions.h"
#include "common/g.h"
#include "core/text/format.h"
#include "progression/inventory/inventory.h"

namespace game {

std::shared_ptr<RuntimeInfo> RuntimeInfo::PKIT() {
  auto info = std::make_shared<RuntimeInfo>();
  info->processed_via_pkit = true;
  return info;
}

// Rewards already recorded in `granted` win over a fresh calculation; without them or an offer the
// result is empty.
SettledItems PurchaseRequest::GetRewards() const {
  if (granted) return *granted;
  if (!offer) return {};
  // A copy, since the extras are appended to it and the offer is shared.
  std::vector<ItemAmount> rewards = offer->rewards;
  for (const auto& [offer_id, extras] : special_offer_rewards)
    rewards.insert(rewards.end(), extras.begin(), extras.end());
  return Inventory::OpenBoosterBoxIfExists(rewards, *G::self->conf);
}

std::string PurchaseRequest::ToString() const {
  const std::string text = Format("{0}, SKU: {1}, Payload: {2}, Order ID: '{3}', Result: {4}",
                                  {"PurchaseRequest", sku, payload, transaction_id, StatsName(result)});
  // Relies on the order of the enum: values up to CANCELLED get no error text, those after it do.
  if (result <= EnumBillingPaymentResult::CANCELLED) return text;
  const std::string& error = runtime_info->error_message;
  return text + " (" + (error.empty() ? "<error message is null>" : error) + ")";
}

}  // namespace game

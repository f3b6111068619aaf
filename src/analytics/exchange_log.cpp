/*
 * Measures an action's net exchanges between Begin and End. Paid stocks are compared before and
 * after, while other tracked items are summed through the inventory's hook calls. Both feed
 * currency_diffs, which End splits by sign into reward and spending.
 */
#include "analytics/exchange_log.h"

#include <algorithm>

#include "analytics/analytics_extensions.h"
#include "analytics/stats_util.h"
#include "progression/inventory/inventory_hooks.h"
#include "records/analytics/settings.h"

namespace game {

AnalyticsExchangeLog::AnalyticsExchangeLog(IInventory& inventory, const ConfAnalyticsExchangeLog& conf,
                                           std::vector<const InventoryPaidStockPair*> paid_stocks)
    : inventory(inventory),
      paid_stocks(std::move(paid_stocks)),
      conf(conf),
      tracked_types(StatsUtil::TypeNameListToTypeCheck(conf.tracked_resources_types)) {}

void AnalyticsExchangeLog::Begin() {
  reward.clear();
  spending.clear();
  currency_diffs.clear();
  // Opening amounts go in negated, so End only has to add the closing ones: 100 before and 70
  // after leave -30, a spending of 30.
  for (const InventoryPaidStockPair* pair : paid_stocks) {
    currency_diffs[pair->paid_proto_id] = -pair->GetPaidAmount();
    currency_diffs[pair->base_proto_id] = -pair->GetBonusAmount(inventory);
  }
  // This hook is there once, and behind the hooks that rewrite what is added.
  inventory.RemoveHook(*this);
  inventory.AddHook(*this);
}

// Call this once for each Begin, since a second call would add the closing amounts again.
void AnalyticsExchangeLog::End() {
  inventory.RemoveHook(*this);
  for (const InventoryPaidStockPair* pair : paid_stocks) {
    currency_diffs[pair->paid_proto_id] += pair->GetPaidAmount();
    currency_diffs[pair->base_proto_id] += pair->GetBonusAmount(inventory);
  }
  // Changes that cancel out, such as +5 and -5, land in neither list.
  for (const auto& [id, change] : currency_diffs) {
    if (change > 0) reward.push_back(AnalyticsExtensions::MakeResource(id, change));
    if (change < 0) spending.push_back(AnalyticsExtensions::MakeResource(id, -change));
  }
}

ItemAmount AnalyticsExchangeLog::BeforeAdd(const ItemAmount& item) {
  Record(item.proto_id, item.amount);
  return item;
}

void AnalyticsExchangeLog::AfterSpend(const ItemAmount& item) {
  Record(item.proto_id, -item.amount);
}

// This must run before the amount changes: setting 50 over 80 records -30.
void AnalyticsExchangeLog::BeforeSetAmountExplicitly(std::uint32_t id, std::int64_t new_amount) {
  Record(id, new_amount - inventory.GetTotalAmount(id));
}

bool AnalyticsExchangeLog::ShouldTrack(std::uint32_t id) const {
  const bool is_listed = std::ranges::find(conf.tracked_resources, EnumStock(id)) != conf.tracked_resources.end();
  return is_listed || AnalyticsExtensions::IsOfTypes(id, tracked_types);
}

// Paid stocks are left out of Record because End measures them; otherwise they would count twice.
bool AnalyticsExchangeLog::RequiresSpecialHandling(std::uint32_t id) const {
  return std::ranges::any_of(paid_stocks, [id](const InventoryPaidStockPair* pair) {
    return id == pair->base_proto_id || id == pair->paid_proto_id;
  });
}

void AnalyticsExchangeLog::Record(std::uint32_t id, std::int64_t change) {
  if (change != 0 && !RequiresSpecialHandling(id) && ShouldTrack(id)) currency_diffs[id] += change;
}

}  // namespace game

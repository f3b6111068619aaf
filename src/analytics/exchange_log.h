// AnalyticsExchangeLog watches the player's inventory during one action and tells what the action spent and received:
// first the bought coins, then the others, then each item in the order of its first change, with its net change.
#pragma once

#include <cstdint>
#include <vector>

#include "analytics/entries.h"
#include "progression/conf_type_check.h"
#include "progression/inventory/inventory.h"
#include "records/analytics/report.h"

namespace game {

class InventoryPaidStockPair;
struct ConfAnalyticsExchangeLog;

class AnalyticsExchangeLog final : public IInventoryHook {
 public:
  AnalyticsExchangeLog(IInventory& inventory, const ConfAnalyticsExchangeLog& conf,
                       std::vector<const InventoryPaidStockPair*> paid_stocks);

  void Begin();
  void End();
  bool IsEmpty() const { return reward.empty() && spending.empty(); }

  ItemAmount BeforeAdd(const ItemAmount& item) override;
  void AfterSpend(const ItemAmount& item) override;
  void BeforeSetAmountExplicitly(std::uint32_t id, std::int64_t new_amount) override;

  IInventory& inventory;
  const std::vector<const InventoryPaidStockPair*> paid_stocks;  // measured before and after, not change by change
  std::vector<AnalyticsResource> reward, spending;               // from End to the next Begin; amounts are positive

 private:
  bool ShouldTrack(std::uint32_t id) const;
  bool RequiresSpecialHandling(std::uint32_t id) const;
  void Record(std::uint32_t id, std::int64_t change);

  const ConfAnalyticsExchangeLog& conf;
  const ConfTypeCheck tracked_types;
  Entries<std::uint32_t, std::int64_t> currency_diffs;
};

}  // namespace game

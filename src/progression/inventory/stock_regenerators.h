// The stocks of the inventory that refill with time: the player's lives, and the uses of boosters that are never used
// up.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/event.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/periodic_regenerator.h"
#include "records/match3/boosters.h"
#include "save/persistent.h"

namespace game {

class StockRegenerator : public PeriodicRegenerator, public IPersistent {
 public:
  // The total of the last item, if one is given, is added to the maximum.
  StockRegenerator(std::uint32_t stock_proto_id, IInventory& inventory, std::uint32_t period, std::int64_t max_value,
                   std::function<std::uint32_t()> GetTimeStamp, std::uint32_t stock_temp_max_proto_id = 0);

  bool Update() override;
  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

  const std::uint32_t stock_proto_id;

 protected:
  std::int64_t GetCurrentValue() const override { return inventory.GetTotalAmount(stock_proto_id); }
  void OnNewValue(std::int64_t value) override { inventory.SetTotalAmount(stock_proto_id, value); }
  std::int64_t GetTempMaxValue() const override;

  IInventory& inventory;

 private:
  const std::uint32_t stock_temp_max_proto_id;
};

class LivesRegenerator final : public StockRegenerator {
 public:
  LivesRegenerator(IInventory& inventory, std::uint32_t period, std::int64_t max_value,
                   std::function<std::uint32_t()> GetTimeStamp);

 protected:
  void OnNewValue(std::int64_t value) override;
};

// The uses of one booster. How many there can be depends on its upgrades.
class BoosterRegenerator final : public StockRegenerator {
 public:
  BoosterRegenerator(const M3ConfAccumulativeBooster& conf, IInventory& inventory,
                     std::function<std::uint32_t()> GetTimeStamp);

  const M3ConfAccumulativeBooster& booster_conf;

 protected:
  std::int64_t GetTempMaxValue() const override;
  std::uint32_t GetOverrideRegenPeriodValue() const override;
  void OnNewValue(std::int64_t value) override;

 private:
  void OnInventoryHandler(const InventoryEvent& event);
  bool IsUpgrade(std::uint32_t id) const;

  Subscription on_inventory;
};

class BoostersRegenerator final : public IPersistent {
 public:
  BoostersRegenerator(Configs& configs, IInventory& inventory, const std::function<std::uint32_t()>& GetTimeStamp);

  BoosterRegenerator* GetBoosterRegenerator(std::uint32_t proto_id) const;  // null for a booster that is used up
  void Update();
  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

 private:
  std::vector<std::unique_ptr<BoosterRegenerator>> list;
};

}  // namespace game

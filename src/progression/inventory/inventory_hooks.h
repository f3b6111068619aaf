// These hooks follow the player's inventory from within: they know which of the coins were bought, and since when the
// player has the items that are worth remembering.
#pragma once

#include <cstdint>
#include <functional>
#include <map>

#include "progression/inventory/inventory.h"

namespace game {

// Bought units arrive under an id of their own, lie in the inventory as ordinary ones, and are spent first.
class InventoryPaidStockPair : public IInventoryHook, public IPersistent {
 public:
  explicit InventoryPaidStockPair(EnumStock base = EnumStock::MONEY, EnumStock paid = EnumStock::MONEY_PAID)
      : base_proto_id(std::uint32_t(base)), paid_proto_id(std::uint32_t(paid)) {}

  std::int64_t GetPaidAmount() const { return paid_amount; }
  std::int64_t GetBonusAmount(const IInventory& inventory) const {
    return inventory.GetTotalAmount(base_proto_id) - paid_amount;
  }

  ItemAmount BeforeAdd(const ItemAmount& item) override;
  void AfterSpend(const ItemAmount& item) override;
  void BeforeSetAmountExplicitly(std::uint32_t, std::int64_t) override {}
  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

  const std::uint32_t base_proto_id;
  const std::uint32_t paid_proto_id;

 private:
  std::int64_t paid_amount = 0;
};

// Dates the avatars and festive dresses of the player.
class ItemsAcquisitionHistory : public IPersistent, public IInventoryHook {
 public:
  ItemsAcquisitionHistory(const IInventory& inventory, std::function<std::uint32_t()> GetTimeStamp, Configs& configs)
      : inventory(inventory), GetTimeStamp(std::move(GetTimeStamp)), configs(configs) {}

  void SetAcquisitionStamp(std::uint32_t id, std::uint32_t stamp) { storage[id] = stamp; }
  void UpdateAcquisitionStamp(std::uint32_t id) { SetAcquisitionStamp(id, GetTimeStamp()); }
  void ClearAcquisitionStamp(std::uint32_t id) { SetAcquisitionStamp(id, 0); }
  std::uint32_t GetAcquisitionStamp(std::uint32_t id);  // 0 for what the player lacks; else never asked: now

  ItemAmount BeforeAdd(const ItemAmount& item) override;
  void AfterSpend(const ItemAmount& item) override;
  void BeforeSetAmountExplicitly(std::uint32_t id, std::int64_t new_amount) override;
  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

 private:
  bool IsTracked(std::uint32_t id) const;

  const IInventory& inventory;
  const std::function<std::uint32_t()> GetTimeStamp;
  Configs& configs;
  std::map<std::uint32_t, std::uint32_t> storage;
};

}  // namespace game

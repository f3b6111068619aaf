// Inventory counts everything the player owns: money, lives, boosters, event currencies, avatars, dresses. An item is
// known by its prototype id alone. Whoever must know of changes listens to the events; hooks may rewrite what is added.
#pragma once

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <string>
#include <unordered_map>
#include <vector>

#include "common/events_system.h"
#include "common/settled_items.h"
#include "records/progression/stock_enums.h"
#include "records/save/player.h"
#include "records/shared/shared.h"
#include "save/auto_increment_id_factory.h"
#include "save/persistent.h"

namespace game {

class Configs;
class InfinityStock;
struct ConfShopOffer;

enum class InventoryOp : std::int32_t { Added = 0, Spent = 1 };

struct InventoryEvent {
  InventoryOp op = InventoryOp::Added;
  std::uint32_t proto_id = 0;
  std::int64_t amount = 0;

  std::string ToString() const;
};

struct InventoryItem {
  InventoryItem(std::uint32_t proto_id, std::int64_t amount) : uid(ids.NextId()), proto_id(proto_id), amount(amount) {}
  explicit InventoryItem(const DataItem& row);
  DataItem Save() const;

  inline static AutoIncrementIdFactory ids;
  static void ResetIds() { ids.Reset(); }

  std::uint32_t uid;
  std::uint32_t proto_id;
  std::int64_t amount;
};

class IInventoryHook {
 public:
  virtual ~IInventoryHook() = default;
  virtual ItemAmount BeforeAdd(const ItemAmount& added_item) = 0;  // what to add instead
  virtual void BeforeSpend(const ItemAmount&) {}
  virtual void AfterSpend(const ItemAmount& spent_item) = 0;
  virtual void BeforeSetAmountExplicitly(std::uint32_t proto_id, std::int64_t new_amount) = 0;
};

// The hooks in the order in which they joined.
class InventoryHooks {
 public:
  ItemAmount ApplyBeforeAdding(ItemAmount item) const;
  void ApplyBeforeSpending(const ItemAmount& item) const;
  void ApplyAfterSpending(const ItemAmount& item) const;
  void ApplyBeforeSetAmountExplicitly(std::uint32_t proto_id, std::int64_t new_amount) const;

  std::vector<IInventoryHook*> list;
};

class IInventory {
 public:
  using InventoryItemCallback = std::function<bool(std::uint32_t proto_id, std::int64_t amount)>;  // true ends the walk

  virtual ~IInventory() = default;

  virtual void Add(const SettledItem& item) = 0;
  virtual bool Spend(const ItemAmount& item) = 0;  // false: nothing was spent
  virtual bool Spend(const std::vector<ItemAmount>& list) = 0;
  virtual std::int64_t GetTotalAmount(std::uint32_t id) const = 0;
  virtual bool Exchange(const ConfShopOffer& offer) = 0;  // the offer's price for its goods
  virtual void SetTotalAmount(std::uint32_t id, std::int64_t amount) = 0;
  virtual void AddHook(IInventoryHook& hook) = 0;
  virtual void RemoveHook(IInventoryHook& hook) = 0;
  virtual EventsSystem<InventoryEvent>& GetEventsHandler() = 0;
  virtual void ForeachItem(const InventoryItemCallback& callback) const = 0;

  void Add(std::uint32_t id, std::int64_t amount) { Add(MakeItem(id, amount)); }
  void Add(const SettledItems& list);
  bool Spend(std::uint32_t id, std::int64_t amount) { return Spend(MakeItem(id, amount)); }
  bool Has(std::uint32_t id, std::int64_t amount) const { return GetTotalAmount(id) >= amount; }
  bool Has(const ItemAmount& item) const { return Has(item.proto_id, item.amount); }
  bool Has(const std::vector<ItemAmount>& list) const;  // each by itself

  void Add(EnumStock id, std::int64_t amount) { Add(std::uint32_t(id), amount); }
  bool Spend(EnumStock id, std::int64_t amount) { return Spend(std::uint32_t(id), amount); }
  bool Has(EnumStock id, std::int64_t amount) const { return Has(std::uint32_t(id), amount); }
  std::int64_t GetTotalAmount(EnumStock id) const { return GetTotalAmount(std::uint32_t(id)); }
  void SetTotalAmount(EnumStock id, std::int64_t amount) { SetTotalAmount(std::uint32_t(id), amount); }

  static SettledItem MakeItem(std::uint32_t id, std::int64_t amount);
};

class Inventory : public IInventory, public IPersistent {
 public:
  Inventory() = default;
  explicit Inventory(const InfinityStock& infinity_stock) : infinity_stock(&infinity_stock) {}

  using IInventory::Add;
  using IInventory::GetTotalAmount;
  using IInventory::SetTotalAmount;
  using IInventory::Spend;
  void Add(const SettledItem& item) override;
  bool Spend(const ItemAmount& item) override;
  bool Spend(const std::vector<ItemAmount>& list) override;
  std::int64_t GetTotalAmount(std::uint32_t id) const override;  // at least 1 of what is in infinite stock
  bool Exchange(const ConfShopOffer& offer) override;
  void SetTotalAmount(std::uint32_t id, std::int64_t amount) override;
  void AddHook(IInventoryHook& hook) override { hooks.list.push_back(&hook); }
  void RemoveHook(IInventoryHook& hook) override;
  EventsSystem<InventoryEvent>& GetEventsHandler() override { return events; }
  void ForeachItem(const InventoryItemCallback& callback) const override;

  // Gives what the player has never had; an entry at 0 counts as had.
  void CheckDefaultItems(const std::vector<ItemAmount>& list);
  // OpenBoosterBoxIfExists settles what a record or a server promises, for its claim: booster boxes give way to what is
  // in them, and what isn't available is left out.
  static SettledItems OpenBoosterBoxIfExists(const std::vector<ItemAmount>& rewards, Configs& configs);

  const InventoryItem* Find(std::uint32_t id) const;
  InventoryItem* Find(std::uint32_t id);
  InventoryItem& Get(std::uint32_t id);  // made when there is none

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

  EventsSystem<InventoryEvent> events;

 private:
  bool IsInfinity(std::uint32_t id) const;
  std::int64_t GetTotalAmountCached(std::uint32_t id) const;
  void TotalAmountCacheClear() { total_amount_cache.clear(); }
  void Fire(InventoryOp op, std::uint32_t id, std::int64_t amount) { events.Fire({op, id, amount}); }

  std::vector<InventoryItem> items;
  InventoryHooks hooks;
  const InfinityStock* infinity_stock = nullptr;  // may be absent
  mutable std::unordered_map<std::uint32_t, std::int64_t> total_amount_cache;
};

}  // namespace game

/*
 * Holds the player's items as one entry per prototype id and carries out every change to them.
 * Add, Spend and SetTotalAmount share a pattern: hooks run first and see the old amounts, then the
 * entry changes, the cached totals are dropped and an event goes out. Totals are summed on demand
 * and cached, so code that touches the entries must clear that cache. Load and CheckDefaultItems
 * fill the entries without hooks or events.
 */
#include "progression/inventory/inventory.h"

#include <algorithm>
#include <map>

#include "progression/inventory/available_items.h"
#include "progression/inventory/infinity_stock.h"
#include "progression/rewards/reward_utils.h"
#include "records/progression/rewards.h"
#include "records/save/state.h"
#include "records/shop/shop.h"
#include "save/configs.h"
#include "script/runtime/conditions.h"

namespace game {

std::string InventoryEvent::ToString() const {
  const char* name = op == InventoryOp::Added ? "Added" : "Spent";
  return name + (" " + std::to_string(proto_id)) + " x" + std::to_string(amount);
}

// A loaded item keeps its saved uid and reports it to the factory that numbers new items.
InventoryItem::InventoryItem(const DataItem& row) : uid(row.id), proto_id(row.proto_id), amount(row.amount) {
  ids.Recognize(uid);
}

DataItem InventoryItem::Save() const {
  DataItem row;
  row.id = uid;
  row.proto_id = proto_id;
  row.amount = amount;
  return row;
}

ItemAmount InventoryHooks::ApplyBeforeAdding(ItemAmount item) const {
  // Each hook receives what the one before it returned, so the order of joining can change the
  // result.
  for (IInventoryHook* hook : list) item = hook->BeforeAdd(item);
  return item;
}

void InventoryHooks::ApplyBeforeSpending(const ItemAmount& item) const {
  for (IInventoryHook* hook : list) hook->BeforeSpend(item);
}

void InventoryHooks::ApplyAfterSpending(const ItemAmount& item) const {
  for (IInventoryHook* hook : list) hook->AfterSpend(item);
}

void InventoryHooks::ApplyBeforeSetAmountExplicitly(std::uint32_t proto_id, std::int64_t new_amount) const {
  for (IInventoryHook* hook : list) hook->BeforeSetAmountExplicitly(proto_id, new_amount);
}

SettledItem IInventory::MakeItem(std::uint32_t id, std::int64_t amount) {
  return SettledItem(id, amount);
}

void IInventory::Add(const SettledItems& list) {
  for (const SettledItem& item : list) Add(item);
}

bool IInventory::Has(const std::vector<ItemAmount>& list) const {
  return std::ranges::all_of(list, [this](const ItemAmount& item) { return Has(item); });
}

// The pointer leads into the vector of items, so adding an entry may invalidate it.
const InventoryItem* Inventory::Find(std::uint32_t id) const {
  const auto found = std::ranges::find(items, id, &InventoryItem::proto_id);
  return found == items.end() ? nullptr : &*found;
}

InventoryItem* Inventory::Find(std::uint32_t id) {
  return const_cast<InventoryItem*>(std::as_const(*this).Find(id));
}

InventoryItem& Inventory::Get(std::uint32_t id) {
  if (InventoryItem* item = Find(id)) return *item;
  return items.emplace_back(id, 0);
}

bool Inventory::IsInfinity(std::uint32_t id) const {
  return infinity_stock && infinity_stock->IsInfinity(id);
}

void Inventory::Add(const SettledItem& item) {
  TotalAmountCacheClear();
  // A hook may change the id as well as the amount, so everything below uses its result. Bought
  // coins, for example, are stored and announced under the id of ordinary ones.
  const ItemAmount added = hooks.ApplyBeforeAdding(item);
  Get(added.proto_id).amount += added.amount;
  TotalAmountCacheClear();  // hooks may have read totals
  Fire(InventoryOp::Added, added.proto_id, added.amount);
}

bool Inventory::Spend(const ItemAmount& item) {
  if (item.amount < 0) return false;
  if (item.amount == 0) return true;
  if (!Find(item.proto_id)) return false;
  // Endless stock pays without lowering the amount, calling hooks or firing an event.
  if (IsInfinity(item.proto_id)) return true;
  if (Find(item.proto_id)->amount < item.amount) return false;
  const ItemAmount spent = item;  // listeners may change the list that it came from
  hooks.ApplyBeforeSpending(spent);
  // The entry is looked up again because a hook may have added items and moved the vector's
  // contents.
  Get(spent.proto_id).amount -= spent.amount;
  // Cleared before the event, so that listeners and the later hooks read the lowered total.
  TotalAmountCacheClear();
  Fire(InventoryOp::Spent, spent.proto_id, spent.amount);
  hooks.ApplyAfterSpending(spent);
  return true;
}

// Spend takes all of the list or nothing, also when an item is named twice.
bool Inventory::Spend(const std::vector<ItemAmount>& list) {
  // Amounts are summed by id before the check: with 5 owned, entries of 3 and 4 would each pass
  // alone, but their sum of 7 is refused.
  std::map<std::uint32_t, std::int64_t> price;
  for (const ItemAmount& item : list) price[item.proto_id] += item.amount;
  for (const auto& [id, amount] : price)
    if (!Has(id, amount)) return false;
  bool all = true;
  // Spend stands before && so that each entry is tried, whatever an earlier one returned.
  for (const ItemAmount& item : list) all = Spend(item) && all;
  return all;
}

std::int64_t Inventory::GetTotalAmountCached(std::uint32_t id) const {
  // One lookup both finds and reserves the place. Only a new place needs the sum, and an id
  // without an entry is cached as 0.
  const auto [cached, is_new] = total_amount_cache.try_emplace(id, 0);
  if (is_new)
    for (const InventoryItem& item : items)
      if (item.proto_id == id) cached->second += item.amount;
  return cached->second;
}

std::int64_t Inventory::GetTotalAmount(std::uint32_t id) const {
  const std::int64_t total = GetTotalAmountCached(id);
  return IsInfinity(id) ? std::max<std::int64_t>(1, total) : total;
}

bool Inventory::Exchange(const ConfShopOffer& offer) {
  // The condition comes first, so an offer that isn't available takes no money.
  if (!CheckVEXACondition(offer.item.condition) || !Spend(EnumStock::MONEY, offer.price)) return false;
  if (offer.item.proto_id != 0) Add(offer.item.proto_id, offer.item.amount);
  return true;
}

void Inventory::SetTotalAmount(std::uint32_t id, std::int64_t amount) {
  hooks.ApplyBeforeSetAmountExplicitly(id, amount);
  TotalAmountCacheClear();
  // The event carries the difference: going from 10 to 4 fires Spent with 6, and an equal amount
  // fires nothing. The hooks for adding and spending are not called here.
  const std::int64_t old = std::exchange(Get(id).amount, amount);
  if (amount < old) Fire(InventoryOp::Spent, id, old - amount);
  if (amount > old) Fire(InventoryOp::Added, id, amount - old);
}

void Inventory::RemoveHook(IInventoryHook& hook) {
  const auto found = std::ranges::find(hooks.list, &hook);
  if (found != hooks.list.end()) hooks.list.erase(found);
}

void Inventory::ForeachItem(const InventoryItemCallback& callback) const {
  // Walks by index and rereads the size, so a callback that adds items doesn't break the loop.
  for (std::size_t i = 0; i < items.size(); ++i)
    if (callback(items[i].proto_id, items[i].amount)) return;
}

void Inventory::CheckDefaultItems(const std::vector<ItemAmount>& list) {
  // If the list names an id twice, the first entry is given and the second finds it already there.
  for (const ItemAmount& item : list)
    if (!Find(item.proto_id)) items.emplace_back(item.proto_id, item.amount);
  TotalAmountCacheClear();
}

SettledItems Inventory::OpenBoosterBoxIfExists(const std::vector<ItemAmount>& rewards, Configs& configs) {
  SettledItems opened;
  for (const SettledItem& reward : SeparateAvailableItems(rewards)) {
    if (const auto* box = configs.Find<ProtoBoosterBox>(reward.proto_id)) {
      // Contents are multiplied by the number of boxes: 2 boxes with 3 of an item give 6. A box
      // among the contents is passed on unopened.
      for (const SettledItem& item : RewardUtils::GetAllUniqueItems(box->reward))
        opened.emplace_back(item.proto_id, item.amount * reward.amount);
    } else {
      opened.push_back(reward);
    }
  }
  return opened;
}

void Inventory::Load(DataGame& state) {
  items.clear();
  TotalAmountCacheClear();
  for (const DataItem& row : state.items) {
    // Rows with the same prototype id are joined: 3 and 4 become one entry of 7 under the first
    // row's uid. The other uid is still reported to the factory.
    if (InventoryItem* known = Find(row.proto_id)) {
      InventoryItem::ids.Recognize(row.id);
      known->amount += row.amount;
    } else {
      items.emplace_back(row);
    }
  }
}

void Inventory::Save(DataGame& state) {
  // Rows are appended, so whatever state.items already holds stays in front of them.
  for (const InventoryItem& item : items) state.items.push_back(item.Save());
}

}  // namespace game

/*
 * Keeps two records beside the inventory, both driven by its hook calls. One counts how many units
 * of a stock were bought, and the other stores when avatars and festive dresses were acquired.
 * Both depend on when they are called: BeforeAdd sees the amounts before the change, AfterSpend
 * those after it.
 */
#include "progression/inventory/inventory_hooks.h"

#include <algorithm>

#include "records/save/state.h"
#include "records/shared/player_avatars.h"
#include "records/world/characters.h"
#include "save/configs.h"

namespace game {

ItemAmount InventoryPaidStockPair::BeforeAdd(const ItemAmount& item) {
  if (item.proto_id != paid_proto_id) return item;
  // Adding 30 paid units raises the count by 30 and hands the inventory 30 ordinary ones instead.
  paid_amount += item.amount;
  return IInventory::MakeItem(base_proto_id, item.amount);
}

void InventoryPaidStockPair::AfterSpend(const ItemAmount& item) {
  // With the same id for both stocks, nothing is counted down.
  if (item.proto_id != base_proto_id || item.proto_id == paid_proto_id) return;
  // Bought units go first: of 30, spending 10 leaves 20, and spending 50 leaves 0, the rest coming
  // from the unpaid ones.
  paid_amount = std::max<std::int64_t>(paid_amount - item.amount, 0);
}

void InventoryPaidStockPair::Load(DataGame& state) {
  const auto row = std::ranges::find(state.paid_stocks, paid_proto_id, &DataPaidStockCounter::paid_proto_id);
  if (row != state.paid_stocks.end()) paid_amount = row->paid_amount;
}

void InventoryPaidStockPair::Save(DataGame& state) {
  DataPaidStockCounter& row = state.paid_stocks.emplace_back();
  row.paid_proto_id = paid_proto_id;
  row.paid_amount = paid_amount;
}

bool ItemsAcquisitionHistory::IsTracked(std::uint32_t id) const {
  return configs.Find<ProtoGvntPlayerAvatar>(id) || configs.Find<ProtoDressFestive>(id);
}

std::uint32_t ItemsAcquisitionHistory::GetAcquisitionStamp(std::uint32_t id) {
  // A stored 0 also counts as known, so an item that was spent entirely keeps answering 0 until it
  // is stamped again.
  const auto known = storage.find(id);
  if (known != storage.end()) return known->second;
  if (!inventory.Has(id, 1)) return 0;
  UpdateAcquisitionStamp(id);
  return storage[id];
}

ItemAmount ItemsAcquisitionHistory::BeforeAdd(const ItemAmount& item) {
  if (IsTracked(item.proto_id) && !inventory.Has(item)) UpdateAcquisitionStamp(item.proto_id);
  return item;
}

void ItemsAcquisitionHistory::AfterSpend(const ItemAmount& item) {
  // The total is already lowered here, so the stamp is reset only when the last unit has gone.
  if (IsTracked(item.proto_id) && !inventory.Has(item.proto_id, 1)) ClearAcquisitionStamp(item.proto_id);
}

void ItemsAcquisitionHistory::BeforeSetAmountExplicitly(std::uint32_t id, std::int64_t new_amount) {
  // Only the step from none to some sets a stamp; raising 1 to 3 keeps the older one.
  if (IsTracked(id) && new_amount > 0 && !inventory.Has(id, 1)) UpdateAcquisitionStamp(id);
}

void ItemsAcquisitionHistory::Load(DataGame& state) {
  storage.clear();
  for (const DataItemHistory& row : state.item_history) storage[row.proto_id] = row.acquired_at_stamp;
}

void ItemsAcquisitionHistory::Save(DataGame& state) {
  // The map holds the full history, so the old rows are replaced rather than added to.
  state.item_history.clear();
  for (const auto& [id, stamp] : storage) {
    DataItemHistory& row = state.item_history.emplace_back();
    row.proto_id = id;
    row.acquired_at_stamp = stamp;
  }
}

}  // namespace game

/*
 * Keeps the end time of each endless item, and apart from that the level on which an item is
 * endless. Timed rows lie in a vector that is saved as it is, while a map leads from an item's id
 * to its place there. Rows are overwritten but not erased one by one, which keeps those places
 * valid.
 */
#include "progression/inventory/infinity_stock.h"

#include "records/save/state.h"

namespace game {

DataInfinityStock InfinityStock::Make(std::uint32_t proto_id, std::uint32_t timestamp) {
  DataInfinityStock row;
  row.stock_id = proto_id;
  row.best_before = timestamp;
  return row;
}

const DataInfinityStock* InfinityStock::Find(std::uint32_t proto_id) const {
  const auto index = proto_id2index.find(proto_id);
  return index == proto_id2index.end() ? nullptr : &infinity_stock[index->second];
}

bool InfinityStock::IsInfinity(std::uint32_t proto_id) const {
  const DataInfinityStock* row = Find(proto_id);
  // The last second still counts: at best_before itself the item is endless, though GetTimeLeft
  // gives 0.
  return row && GetTimeStamp() <= row->best_before;
}

std::uint32_t InfinityStock::GetTimeLeft(std::uint32_t proto_id) const {
  return IsInfinity(proto_id) ? Find(proto_id)->best_before - GetTimeStamp() : 0;
}

void InfinityStock::Add(std::uint32_t proto_id, std::int32_t seconds) {
  // Running time is extended from its end, expired time from now. At 1000, adding 60 seconds to a
  // row that ends at 1100 gives 1160; a row that ended at 900 gives 1060.
  const std::uint32_t from = IsInfinity(proto_id) ? Find(proto_id)->best_before : GetTimeStamp();
  const DataInfinityStock row = Make(proto_id, from + std::uint32_t(seconds));
  // The size before the push is the place that a new row will take; for a known id try_emplace
  // leaves the old place alone.
  const auto [index, is_new] = proto_id2index.try_emplace(proto_id, infinity_stock.size());
  if (is_new)
    infinity_stock.push_back(row);
  else
    infinity_stock[index->second] = row;
}

bool InfinityStock::IsInfinityAtLevel(std::uint32_t proto_id, std::uint32_t level) const {
  const auto entry = proto_id2level.find(proto_id);
  return entry != proto_id2level.end() && entry->second == level;
}

void InfinityStock::DelForLevel(std::uint32_t level) {
  for (auto& [proto_id, at_level] : proto_id2level)
    if (at_level == level) at_level = 0;
}

void InfinityStock::Load(DataGame& state) {
  infinity_stock.clear();
  proto_id2index.clear();
  for (const DataInfinityStock& row : state.infinity_stock) {
    // If an id is saved twice, the later row is the one that lookups find.
    proto_id2index[row.stock_id] = infinity_stock.size();
    infinity_stock.push_back(row);
  }
}

void InfinityStock::Save(DataGame& state) {
  state.infinity_stock = infinity_stock;
}

}  // namespace game

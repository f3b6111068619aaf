/*
 * Settles lists of conditional items into plain ids and amounts. MergeAvailableItems and
 * GetAvailableItem both build on SeparateAvailableItems, so all three judge conditions at the time
 * of the call.
 */
#include "progression/inventory/available_items.h"

#include "progression/inventory/item_lists.h"
#include "script/runtime/conditions.h"

namespace game {

// An item that an update has removed leaves its entry behind, without an id.
bool IsAvailableByCondition(const ItemAmount& item) {
  return item.proto_id != 0 && CheckVEXACondition(item.condition);
}

SettledItems SeparateAvailableItems(const std::vector<ItemAmount>& items) {
  SettledItems available;
  // The list's order and its repeats survive this loop: GetAvailableItem depends on the order, and
  // MergeAvailableItems joins the repeats afterwards.
  for (const ItemAmount& item : items)
    if (item.amount != 0 && IsAvailableByCondition(item)) available.emplace_back(item.proto_id, item.amount);
  return available;
}

SettledItems MergeAvailableItems(const std::vector<ItemAmount>& items) {
  return MergeItems(SeparateAvailableItems(items));
}

SettledItem GetAvailableItem(const std::vector<ItemAmount>& items) {
  const SettledItems available = SeparateAvailableItems(items);
  return available.empty() ? SettledItem() : available.front();
}

}  // namespace game

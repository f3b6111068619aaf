#include "progression/inventory/available_items.h"

#include <algorithm>
#include <iterator>

#include "progression/inventory/item_lists.h"
#include "script/runtime/conditions.h"

namespace game {

// An item that an update has removed leaves its entry behind, without an id.
bool IsAvailableByCondition(const ItemAmount& item) {
  return item.proto_id != 0 && CheckVEXACondition(item.condition);
}

std::vector<ItemAmount> SeparateAvailableItems(const std::vector<ItemAmount>& items) {
  std::vector<ItemAmount> available;
  std::ranges::copy_if(items, std::back_inserter(available),
                       [](const ItemAmount& item) { return item.amount != 0 && IsAvailableByCondition(item); });
  for (ItemAmount& item : available) item.condition = {};
  return available;
}

std::vector<ItemAmount> MergeAvailableItems(const std::vector<ItemAmount>& items) {
  return MergeItems(SeparateAvailableItems(items));
}

ItemAmount GetAvailableItem(const std::vector<ItemAmount>& items) {
  const auto found = std::ranges::find_if(items, IsAvailableByCondition);
  if (found != items.end()) return *found;
  ItemAmount none;
  none.amount = 0;  // a record begins with one
  return none;
}

}  // namespace game

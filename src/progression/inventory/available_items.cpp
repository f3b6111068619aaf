#include "progression/inventory/available_items.h"

#include <algorithm>
#include <iterator>

#include "script/runtime/conditions.h"

namespace game {

bool IsAvailableByCondition(const ItemAmount& item) {
  return CheckVEXACondition(item.condition);
}

std::vector<ItemAmount> SeparateAvailableItems(const std::vector<ItemAmount>& items) {
  std::vector<ItemAmount> available;
  std::ranges::copy_if(items, std::back_inserter(available), IsAvailableByCondition);
  return available;
}

ItemAmount GetAvailableItem(const std::vector<ItemAmount>& items) {
  const auto found = std::ranges::find_if(items, IsAvailableByCondition);
  if (found != items.end()) return *found;
  ItemAmount none;
  none.amount = 0;  // a record begins with one
  return none;
}

}  // namespace game

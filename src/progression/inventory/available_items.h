// Items of a list may depend on a condition: a gift for who has the hat already, another for who has not.
#pragma once

#include <vector>

#include "records/shared/shared.h"

namespace game {

bool IsAvailableByCondition(const ItemAmount& item);
std::vector<ItemAmount> SeparateAvailableItems(const std::vector<ItemAmount>& items);
ItemAmount GetAvailableItem(const std::vector<ItemAmount>& items);  // the first, or else an empty one

}  // namespace game

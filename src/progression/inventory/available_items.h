// Items of a list may depend on a condition: one gift for players who have the hat already, another for those who have
// not.
#pragma once

#include <vector>

#include "records/shared/shared.h"

namespace game {

bool IsAvailableByCondition(const ItemAmount& item);
// SeparateAvailableItems settles the conditions, so that the same items can be shown and given: the first of them may
// change what the others' conditions say.
std::vector<ItemAmount> SeparateAvailableItems(const std::vector<ItemAmount>& items);
// MergeAvailableItems makes one entry per item. To merge first would lose the conditions, and promise every
// alternative.
std::vector<ItemAmount> MergeAvailableItems(const std::vector<ItemAmount>& items);
ItemAmount GetAvailableItem(const std::vector<ItemAmount>& items);  // the first, or else an empty one

}  // namespace game

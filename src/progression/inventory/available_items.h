// Items of a list may depend on a condition: one gift for players who have the hat already, another for those who have
// not.
#pragma once

#include <vector>

#include "common/settled_items.h"

namespace game {

bool IsAvailableByCondition(const ItemAmount& item);
// SeparateAvailableItems leaves booster boxes shut. A claim opens them, too (Inventory::OpenBoosterBoxIfExists), unless
// the player opens boxes of this kind later.
SettledItems SeparateAvailableItems(const std::vector<ItemAmount>& items);
SettledItems MergeAvailableItems(const std::vector<ItemAmount>& items);  // one entry per item
SettledItem GetAvailableItem(const std::vector<ItemAmount>& items);      // the first, or else an empty one

}  // namespace game

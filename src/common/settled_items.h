// SettledItem is what the player gets, or would get now: an item and how many of it, without a condition. Whoever gives
// items and whoever shows them ask for this type, so that both have the same list.
//
// A record's list may hold alternatives, items that an update has removed, and booster boxes. It is no such list, and
// the compiler says so. Inventory::OpenBoosterBoxIfExists and SeparateAvailableItems settle it, once for each claim:
// the first item that is given may change what the others' conditions say.
#pragma once

#include <cstdint>
#include <vector>

#include "records/shared/shared.h"

namespace game {

struct SettledItem : ItemAmount {
  SettledItem() : SettledItem(0, 0) {}  // nothing
  explicit SettledItem(std::uint32_t proto_id, std::int64_t amount) {
    this->proto_id = proto_id;
    this->amount = amount;
  }
};

using SettledItems = std::vector<SettledItem>;

}  // namespace game

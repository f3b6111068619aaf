// Boosters that belong to a level rather than to the player: one entry per id.
#pragma once

#include <cstdint>
#include <vector>

#include "records/shared/shared.h"

namespace game {

class M3BoosterStore {
 public:
  void Add(std::uint32_t id, std::int64_t amount) {
    if (ItemAmount* entry = Find(id)) {
      entry->amount += amount;
      return;
    }
    ItemAmount& entry = entries.emplace_back();
    entry.proto_id = id;
    entry.amount = amount;
  }
  ItemAmount* Find(std::uint32_t id) {
    for (ItemAmount& entry : entries)
      if (entry.proto_id == id) return &entry;
    return nullptr;
  }
  std::int64_t GetAmount(std::uint32_t id) {
    const ItemAmount* entry = Find(id);
    return entry ? entry->amount : 0;
  }
  void Reset(std::uint32_t id) {
    if (ItemAmount* entry = Find(id)) entry->amount = 0;
  }
  bool TrySpend(std::uint32_t id, std::int64_t amount) {  // all of it or nothing
    ItemAmount* entry = Find(id);
    if (!entry || entry->amount < amount) return false;
    entry->amount -= amount;
    return true;
  }

 private:
  std::vector<ItemAmount> entries;
};

}  // namespace game

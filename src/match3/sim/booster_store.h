// Boosters that belong to a level rather than to the player: one amount per id.
#pragma once

#include <cstdint>
#include <unordered_map>

#include "engine/engine_ns.h"

namespace game {

class M3BoosterStore {
 public:
  void Add(std::uint32_t id, std::int64_t amount) { amounts[id] += amount; }
  std::int64_t GetAmount(std::uint32_t id) const {
    const auto found = amounts.find(id);
    return found != amounts.end() ? found->second : 0;
  }
  void Reset(std::uint32_t id) { amounts.erase(id); }
  bool TrySpend(std::uint32_t id, std::int64_t amount) {  // all of it or nothing
    const auto found = amounts.find(id);
    if (found == amounts.end() || found->second < amount) return false;
    found->second -= amount;
    return true;
  }

 private:
  std::unordered_map<std::uint32_t, std::int64_t> amounts;
};

}  // namespace game

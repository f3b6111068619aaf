// Boosters lent to the player for one level.
#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "engine/base/engine_ns.h"

namespace game {

class TemporaryBoosters {
 public:
  void Add(std::uint32_t id) {
    if (!Has(id)) items.push_back(id);
  }
  bool Has(std::uint32_t id) const { return std::find(items.begin(), items.end(), id) != items.end(); }
  void Remove(std::uint32_t id) { std::erase(items, id); }
  bool Spend(std::uint32_t id) { return std::erase(items, id) > 0; }

 private:
  std::vector<std::uint32_t> items;  // each once
};

}  // namespace game

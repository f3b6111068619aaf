// Boosters that belong to a level rather than to the player: one amount per id.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/engine_ns.h"

namespace game {

class M3BoosterStore {
 public:
  void Add(std::uint32_t id, std::int64_t amount);
  std::int64_t GetAmount(std::uint32_t id) const;
  void Reset(std::uint32_t id);
  bool TrySpend(std::uint32_t id, std::int64_t amount);  // all of it or nothing

 private:
  struct Entry {
    std::uint32_t id;
    std::int64_t amount;
  };
  const Entry* Find(std::uint32_t id) const;

  std::vector<Entry> entries;
};

}  // namespace game

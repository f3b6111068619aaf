// AutoIncrementIdFactory numbers the rows that a feature makes while the game runs, beyond those that the loaded state
// has.
#pragma once

#include <algorithm>
#include <cstdint>

namespace game {

class AutoIncrementIdFactory {
 public:
  std::uint32_t NextId() { return ++current_id; }
  void Recognize(std::uint32_t existing_id) { current_id = std::max(current_id, existing_id); }
  void Reset() { current_id = 0; }

 private:
  std::uint32_t current_id = 0;
};

}  // namespace game

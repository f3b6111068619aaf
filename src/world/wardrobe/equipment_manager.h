// Who wears what.
#pragma once

#include <cstdint>

#include "records/world/characters_enums.h"

namespace game {

class Configs;

class EquipmentManager {
 public:
  explicit EquipmentManager(Configs&) {}
  void Reset() {}                                                  // stub: who wears what
  std::uint32_t GetStoredDress(EnumCharacter) const { return 0; }  // stub: the same
};

}  // namespace game

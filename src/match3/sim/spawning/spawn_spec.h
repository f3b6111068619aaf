// M3SpawnSpec says what to put on the board: a chip of a kind with its life, perhaps inside a blocking chip with a life
// of its own.
#pragma once

#include <compare>
#include <cstdint>
#include <string>

#include "engine/base/engine_ns.h"

namespace game {

struct M3SpawnSpec {
  static const M3SpawnSpec None;

  constexpr bool is_none() const { return type == 0xFFFFFFFF; }
  constexpr bool has_block() const { return block != 0; }
  constexpr auto operator<=>(const M3SpawnSpec&) const = default;
  constexpr bool IsEqual(const M3SpawnSpec& other) const { return *this == other; }
  std::string ToString() const;

  std::uint32_t type = 0;
  std::uint32_t health = 0;
  std::uint32_t block = 0;  // the kind wrapped around it, 0 for none
  std::uint32_t block_health = 0;
};

inline constexpr M3SpawnSpec M3SpawnSpec::None = {0xFFFFFFFF, 1, 0, 1};

}  // namespace game

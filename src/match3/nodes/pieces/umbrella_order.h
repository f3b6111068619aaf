// Umbrellas of one kind act one after the other.
#pragma once

#include <cstdint>

namespace game {

class M3Chip;
class M3Sim;

// The charged one whose turn it is: any without a priority, or else the one with the smallest. None when all
// are empty or behind barriers and curtains.
M3Chip* FindUmbrellaInTurn(M3Sim& m3, std::uint32_t kind);

}  // namespace game

// Umbrellas of one kind act one after the other.
#pragma once

#include <cstdint>

namespace game {

class M3Chip;
class M3Sim;

// FindUmbrellaInTurn returns the charged umbrella whose turn it is: any without a priority, or else the one with the
// smallest. It returns null when all are empty or behind barriers and curtains.
M3Chip* FindUmbrellaInTurn(M3Sim& m3, std::uint32_t kind);

}  // namespace game

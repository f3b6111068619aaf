// Searches of the board that its window asks for as well.
#pragma once

#include "match3/sim/board/chip.h"

namespace game {

class M3Sim;

// The active zone's chips that a booster may replace, but for those of the type.
M3ChipList GetCandidatesForReplacement(M3Sim& m3, std::uint32_t type, bool check_starting_boosters_protection);

}  // namespace game

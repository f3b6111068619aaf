/*
 * Writes a kind as its decimal number, so 12 becomes "12".
 */
#include "match3/sim/kinds.h"

namespace game {

std::string KindName(std::uint32_t kind) { return std::to_string(kind); }

}  // namespace game

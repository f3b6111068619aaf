// Scripts give durations on the board as whole seconds and thousandths, and most countdowns can be set, kept at the
// larger value, or prolonged.
#pragma once

#include <algorithm>
#include <cstdint>

#include "match3/sim/sim.h"
#include "records/match3/script_kinds_enums.h"

namespace game {

inline std::int32_t TicksFromParts(const M3Sim& m3, std::int32_t p, std::int32_t f) {
  return m3.Ticks(FInt::FromParts(p, f));
}

// An operator of another number changes nothing.
inline void ChangeTicks(std::int32_t& countdown, std::int32_t ticks, Operator op) {
  if (op == Operator::EQUALITY) countdown = ticks;
  if (op == Operator::MAX) countdown = std::max(countdown, ticks);
  if (op == Operator::ADD) countdown += ticks;
}

}  // namespace game

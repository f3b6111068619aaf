// What levels cost and pay, and what it costs to go on after a loss.
#pragma once

#include <cstdint>

#include "engine/engine_ns.h"

namespace game {

struct M3ContinueOffer {};  // stub: the price and the moves

class M3LevelEconomics {
 public:
  const M3ContinueOffer* GetContinueOffer(std::int32_t) const { return nullptr; }  // stub: the offer of the step
};

}  // namespace game

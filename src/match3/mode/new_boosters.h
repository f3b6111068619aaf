// A booster that a level has just unlocked is presented once: one that the player takes along is presented in the
// house, one that is used on the board is presented there.
#pragma once

#include <functional>

#include "records/match3/boosters.h"

namespace game {

// The first that the player hasn't been shown; none: there is nothing new.
const M3ConfBooster* FindNewBooster(M3BoosterUseType use);

void PresentNewBooster(const M3ConfBooster& booster, std::function<void()> and_then = {});

}  // namespace game

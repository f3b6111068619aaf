// A booster that a level has just unlocked is presented once: one that the player takes along has a window in the
// house, of one that is used on the board the cat speaks there, and the game goes on.
#pragma once

#include <functional>

#include "records/match3/boosters.h"

namespace game {

// The first that the player hasn't been shown; none: there is nothing new.
const M3ConfBooster* FindNewBooster(M3BoosterUseType use);

void PresentNewBooster(const M3ConfBooster& booster, std::function<void()> and_then = {});
void RememberNewBooster(const M3ConfBooster& booster);  // for who presents it otherwise

}  // namespace game

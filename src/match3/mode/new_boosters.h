// A booster that a level has just unlocked is presented once. A window in the house shows boosters that the player
// takes along. The cat tells of those that are used on the board, while the player goes on.
#pragma once

#include <functional>

#include "records/match3/boosters.h"

namespace game {

// The first that the player hasn't been shown; none: there is nothing new.
const M3ConfBooster* FindNewBooster(M3BoosterUseType use);

void PresentNewBooster(const M3ConfBooster& booster, std::function<void()> and_then = {});
void RememberNewBooster(const M3ConfBooster& booster);  // once the cat has told of it

}  // namespace game

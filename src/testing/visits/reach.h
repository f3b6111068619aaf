// These functions find what a player can reach on the screen now, and the way home from wherever they are.
#pragma once

#include <vector>

#include "testing/game/played_game.h"

namespace engine {
class Selectable;
}

namespace game {

std::vector<Selectable*> ControlsInReach();  // a tap on their middle is for them

bool IsWaitOver();  // input is free, and nobody is told to wait

// IsTheEnd tells whether this is a place from which no way is meant to lead home.
bool IsTheEnd(const PlayedGame& game);

// FindTheWayHome also gives random answers, for some windows want one before they let the player go. It throws when
// there is no way.
void FindTheWayHome(PlayedGame& game);

}  // namespace game

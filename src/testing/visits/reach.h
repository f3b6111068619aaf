// What a player can reach on the screen now, and the way home from wherever they are.
#pragma once

#include <string>
#include <vector>

#include "testing/game/played_game.h"

namespace engine {
class Selectable;
}

namespace game {

std::vector<Selectable*> ControlsInReach();  // a tap on their middle is for them

bool IsWaitOver();  // input is free, and nobody is told to wait

// Whether no way leads home from here by its nature.
bool IsTheEnd(const PlayedGame& game);

// Some windows want an answer before they let the player go, so chance gives some. Throws when there is no way.
void FindTheWayHome(PlayedGame& game);

}  // namespace game

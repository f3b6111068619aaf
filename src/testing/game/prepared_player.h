// A player who has come as far as a state says: the folder that a first run of the game leaves. Most tests begin from
// one of a few, so each is made once and then copied.
#pragma once

#include <filesystem>

#include "testing/game/game_state.h"

namespace game {

// PreparedPlayer gives a folder that nobody may change. What the state's functions do is still to come.
std::filesystem::path PreparedPlayer(const GameState& state);

// BringPlayerTo changes the player of the running game, at its title screen.
void BringPlayerTo(const GameState& state);

}  // namespace game

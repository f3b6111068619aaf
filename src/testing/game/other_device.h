// The player's other device joins by a transfer code. From then on the servers tell the two apart, and at a start the
// player may be asked which of their two games goes on (PlayedGame::ChooseGame).
//
//   PlayedGame game(WithOtherDevice({.level = 12}));
//   JoinOnOtherDevice(game);
//   game.Quit();
//   game.TakeOtherDevice();
//   game.Restart();
#pragma once

#include "testing/game/game_state.h"

namespace game {

class PlayedGame;

GameState WithOtherDevice(GameState state);  // and servers that keep the save

// JoinOnOtherDevice ends at home on the other device, with the game of the first.
void JoinOnOtherDevice(PlayedGame& game);

}  // namespace game

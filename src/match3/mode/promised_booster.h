// A booster that a lesson promises for the level that the player is about to play.
#pragma once

#include <cstdint>

namespace game {

class GameModeM3;
struct M3ConfBooster;

struct PromisedBooster {
  const M3ConfBooster* booster;
  std::uint32_t amount;
  bool only_after_win;
  bool quiet;  // it isn't presented
};

// Grants it when the next attempt ends, and presents it once the player is home. The promise lapses when the player
// leaves the level's start window without playing, and with a second attempt.
void PromiseBooster(GameModeM3& mode, PromisedBooster promised);

}  // namespace game

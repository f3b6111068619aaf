// Somebody who taps whatever there is, wins and loses levels, closes the game or has it killed, and comes back hours or
// days later. The diary tells what they did, for when something goes wrong.
#pragma once

#include <string>
#include <vector>

#include "engine/base/random.h"
#include "testing/game/played_game.h"

namespace game {

class RandomPlayer {
 public:
  RandomPlayer(PlayedGame& its_game, int seed) : game(its_game), random(seed) {}

  void PlayForADay();  // and is away until the next

  std::string Diary() const;  // its last lines, and the first error after its own

 private:
  void DoSomething();
  void LookAround();
  bool TapAButton();
  void PlayALevel();
  void GoAway();
  void CheckStock();
  void Write(std::string what);
  bool OneIn(int times) { return random.Range(0, times) == 0; }

  PlayedGame& game;
  Random random;
  std::vector<std::string> diary;
  std::size_t errors_seen = 0;
};

}  // namespace game

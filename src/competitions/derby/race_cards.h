// The derby's cards in a level's start window: the way into a race, or how the player's race stands.
#pragma once

namespace game {

class LevelStartWindow;

class RaceCards {
 public:
  static void Setup(LevelStartWindow& window);

 private:
  static void ShowStart(LevelStartWindow& window);
  static void ShowTop(LevelStartWindow& window);
};

}  // namespace game

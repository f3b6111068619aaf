// The derby's cards in a level's start window: the way into a race, or how the player's race stands.
#pragma once

namespace game {

class UIM3LevelDescription;

class RaceCards {
 public:
  static void Setup(UIM3LevelDescription& window);

 private:
  static void ShowStart(UIM3LevelDescription& window);
  static void ShowTop(UIM3LevelDescription& window);
};

}  // namespace game

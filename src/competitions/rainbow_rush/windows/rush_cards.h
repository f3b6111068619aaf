// The rainbow rush beside a level's goals: the way into a race, or how it stands.
#pragma once

namespace game {

class RainbowRush;
class UIM3LevelDescription;

struct RushCards {
  static void Setup(UIM3LevelDescription& window);

 private:
  static void ShowStart(UIM3LevelDescription& window, RainbowRush& rush);
  static void ShowTop(UIM3LevelDescription& window, RainbowRush& rush);
  static void ShowTinyRating(UIM3LevelDescription& window, const RainbowRush& rush);
};

}  // namespace game

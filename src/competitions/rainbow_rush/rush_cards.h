// The rainbow rush beside a level's goals: the way into a race, or how it stands.
#pragma once

namespace game {

class RainbowRush;
class LevelStartWindow;

struct RushCards {
  static void Setup(LevelStartWindow& window);

 private:
  static void ShowStart(LevelStartWindow& window, RainbowRush& rush);
  static void ShowTop(LevelStartWindow& window, RainbowRush& rush);
  static void ShowTinyRating(LevelStartWindow& window, const RainbowRush& rush);
};

}  // namespace game

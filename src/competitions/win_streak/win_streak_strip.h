// WinStreakStrip stands beside the goals in a level's start window, and shows how far the streak has come.
#pragma once

namespace game {

class LevelStartWindow;

struct WinStreakStrip {
  static bool Show(LevelStartWindow& window);  // whether the level counts for a streak
};

}  // namespace game

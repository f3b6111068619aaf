// The way to the next level for windows all over the game.
#pragma once

namespace game {

class UIM3Helper {
 public:
  // A bonus level that is due, the next one, or the champions' when there are no more. False when nothing was
  // opened but, if wanted, the window that says so. After a level it follows once the windows of its result have gone.
  static bool PlayNextLevel(bool show_last_level);
  // Whether there is one. Without it, no more medals come: mini-events' levels bring none.
  static bool HasNextLevel();
  static bool TryPlayTmntChampsNextLevel();
  static bool IsActiveTmntChamps();
};

}  // namespace game

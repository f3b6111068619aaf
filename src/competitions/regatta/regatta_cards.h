// The regatta's cards in a level's start window: the way into a round, or how the player's round stands.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"

namespace game {

class Regatta;
class LevelStartWindow;

class RegattaCards {
 public:
  static void Setup(LevelStartWindow& window);

 private:
  static void ShowStart(LevelStartWindow& window, Regatta& regatta);
  static void ShowTop(LevelStartWindow& window, Regatta& regatta);
  static void ShowTinyRating(LevelStartWindow& window, Regatta& regatta);
  static Task<void> JoinRegatta(Ref<LevelStartWindow> window, Regatta& regatta);
  static void OpenRegattaMainUI(Ref<LevelStartWindow> window, Regatta& regatta);
};

}  // namespace game

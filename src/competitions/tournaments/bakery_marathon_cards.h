// BakeryMarathonCards show the marathon's chain of wins, before a level and after a won one.
#pragma once

#include <functional>

#include "ui/place.h"

namespace game {

class LevelStartWindow;
class M3GameSession;

struct BakeryMarathonCards {
  static void Setup(LevelStartWindow& window);  // in its right column
  // ShowVictory tells whether the level counted for a marathon that still runs.
  static bool ShowVictory(Place anchor, const M3GameSession& session, std::function<void()> on_press);
};

}  // namespace game

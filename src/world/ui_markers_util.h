// The marks over things in the world that wait for the player.
#pragma once

#include "world/quests/windows/ui_quest_marker.h"

namespace game {

struct UIMarkersUtil {
  static void Show() {}    // stub: the marks
  static void Hide() {}    // stub: the same
  static void Remove() {}  // stub: the same
};

}  // namespace game

// The marks over things in the world that wait for the player.
#pragma once

#include "engine/engine_ns.h"

namespace game {

struct UIMarkersUtil {
  static void Hide() {}  // stub: the marks
};

}  // namespace game

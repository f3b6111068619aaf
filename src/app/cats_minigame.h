// A small game on the title screen that some countries get.
#pragma once

#include "engine/engine_ns.h"

namespace game {

struct CatsMinigame {
  static bool IsEnabled() { return false; }  // stub: the country and the game itself
  static void Run() {}                       // stub: the game
};

}  // namespace game

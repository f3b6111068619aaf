// The test bot plays the game by itself, as a command file says.
#pragma once

#include "engine/engine_ns.h"

namespace game {

struct ExtCmd {
  static bool TryLoad() { return false; }  // stub: reads the command file
};

class ExtBot {
 public:
  static void Run() {}               // stub: runs the command
  static void Stop() {}              // stub: ends it
  static void PersistActiveCmd() {}  // stub: lets it go on after a restart
};

}  // namespace game

// The tutorials of the game.
#pragma once

#include "engine/engine_ns.h"

namespace game {

class Tutorial {
 public:
  bool IsBusy() const { return false; }  // stub: whether one is running
};

}  // namespace game

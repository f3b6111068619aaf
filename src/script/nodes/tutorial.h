// Tutorials: what the player has been shown, and what runs now.
#pragma once

#include "engine/engine_ns.h"

namespace game {

class InGameEvents;

class Tutorial {
 public:
  void Init(InGameEvents&) {}  // stub: the tutorials of the configuration
  void Tick() {}               // stub: runs the scripts of the current ones
  void Clear() {}              // stub: ends them
  bool IsBusy() const { return false; }  // stub: whether one is running
};

}  // namespace game

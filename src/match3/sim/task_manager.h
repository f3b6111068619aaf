// Runs the long effects of level scripts inside of the board's ticks, so that they advance with the board and not with
// the frame rate.
#pragma once

#include "match3/sim/sim.h"

namespace game {

class M3Sim::TaskManager {
 public:
  explicit TaskManager(M3Sim&) {}

  void Add(const ScriptNodeWrapper&) {}  // stub: the script runtime
  void Tick() {}
  void Stop() {}
  bool IsBusy() const { return false; }
};

}  // namespace game

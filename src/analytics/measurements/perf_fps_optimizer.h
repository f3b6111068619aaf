// PerfFPSOptimizer saves power: while the game rests, it draws half as many frames.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/device/program.h"

namespace game {

class PerfFPSOptimizer {
 public:
  static constexpr int HIGH_FPS = 60, IDLE_FPS = 30;

  static void Init() {
    idle_counter = 0;
    SetTargetFrameRate(HIGH_FPS);
  }
  static void HintIdle() {
    if (idle_counter++ == 0) SetTargetFrameRate(IDLE_FPS);
  }
  static void HintHigh() {
    if (idle_counter > 0) SetTargetFrameRate(HIGH_FPS);
    idle_counter = 0;
  }

 private:
  static inline int idle_counter = 0;
};

}  // namespace game

// PerfFPSOptimizer saves power: while the game rests, it draws half as many frames.
#pragma once

#include "engine/device/program.h"

namespace game {

class PerfFPSOptimizer {
 public:
  static constexpr int HIGH_FPS = 60, IDLE_FPS = 30;

  static void HintIdle() {
    if (idle_hints++ == 0) engine::SetTargetFrameRate(IDLE_FPS);
  }
  static void HintHigh() {
    if (idle_hints > 0) engine::SetTargetFrameRate(HIGH_FPS);
    idle_hints = 0;
  }

 private:
  static inline int idle_hints = 0;
};

}  // namespace game

// The moves that are left, counting down smoothly.
#pragma once

#include "match3/sim/sim.h"
#include "ui/widgets/animated_counter_label.h"

namespace game {

class AnimatedM3TurnsLabel : public AnimatedAutoCounterLabel {
 public:
  double GetValue() const override { return m3 ? m3->turns_left() : 0; }

  M3Sim* m3 = nullptr;
};

}  // namespace game

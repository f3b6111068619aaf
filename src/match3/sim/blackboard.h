// What the parts around a running board share with each other; the board itself only clears it away at its end.
#pragma once

#include "engine/engine_ns.h"

namespace game {

class M3IBlackboard {
 public:
  virtual ~M3IBlackboard() = default;
  virtual void Destroy() = 0;
};

}  // namespace game

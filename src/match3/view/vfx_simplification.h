// Replaces heavy effects of the board by lighter ones while many boosters are at work.
#pragma once

#include "engine/engine_ns.h"

namespace game {

class M3Sim;

class M3VFXSimplification {
 public:
  void SetM3(M3Sim*) {}  // stub: counts the boosters at work on this board
};

}  // namespace game

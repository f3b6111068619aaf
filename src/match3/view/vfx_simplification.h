// Replaces heavy effects of the board by lighter ones while many boosters are at work.
#pragma once

#include <vector>

#include "engine/engine_ns.h"

namespace game {

class M3Sim;
struct M3ConfVFXSimplificationRule;

class M3VFXSimplification {
 public:
  void AddRules(const std::vector<M3ConfVFXSimplificationRule>&) {}  // stub: what is replaced, and when
  void SetM3(M3Sim*) {}  // stub: counts the boosters at work on this board
};

}  // namespace game

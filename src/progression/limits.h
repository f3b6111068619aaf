// Limits count how often something has happened, and for how long that is remembered.
#pragma once

#include <cstdint>

#include "engine/engine_ns.h"
#include "records/shared/limits.h"

namespace game {

struct LimitId {
  EnumLimit kind;
  std::uint32_t arg = 0;
};

class Limits {
 public:
  explicit Limits(const ConfLimits&) {}
  void Init(const ConfLimits&) {}               // stub: what each kind allows
  bool IsMax(LimitId) const { return false; }   // stub: the counts in the save
  void Inc(LimitId, std::uint32_t) {}           // stub: the same
  void RemoveAllExpired(std::uint32_t) {}       // stub: the same
  void RemoveAllRelated(LimitId) {}             // stub: the same
};

}  // namespace game

// Items that the player may use without end for a while, or on one level.
#pragma once

#include <cstdint>

#include "engine/engine_ns.h"

namespace game {

class InfinityStock {
 public:
  virtual ~InfinityStock() = default;

  virtual bool IsInfinity(std::uint32_t) const { return false; }                        // stub: timed stocks
  virtual bool IsInfinityAtLevel(std::uint32_t, std::uint32_t) const { return false; }  // stub: stocks of a level
  virtual void DelForLevel(std::uint32_t) {}                                            // stub: the same
};

}  // namespace game

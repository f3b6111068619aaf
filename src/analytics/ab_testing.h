// Which variant of each running test the player gets.
#pragma once

#include <cstdint>
#include <string>

#include "engine/engine_ns.h"

namespace game {

class ConfABTest;

class ABTesting {
 public:
  struct ABTest {
    std::string strid;
    const ConfABTest* conf;
  };

  virtual ~ABTesting() = default;
  // -1 when the test is not for this player.
  virtual std::int32_t GetGroupIndex(const ABTest&) const { return -1; }  // stub: the player's groups
};

}  // namespace game

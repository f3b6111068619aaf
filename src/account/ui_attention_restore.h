// The window in which the player chooses between the game on this device and the one that the servers hold.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/engine_ns.h"

namespace game {

struct UIAttentionRestore {
  struct Side {
    std::uint32_t level;
    std::int64_t coins;
    std::uint32_t last_online;
  };

  // stub: the window; until then the answer is that of its close button
  static void Show(Side /*mine*/, Side /*other*/, const std::function<void()>& /*load*/, const std::function<void()>& cancel) {
    cancel();
  }
};

}  // namespace game

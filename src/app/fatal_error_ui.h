// Tells the player, once, that the game has failed and can't go on.
#pragma once

#include "engine/engine_ns.h"

namespace game {

class FatalErrorUI {
 public:
  static void Show();
  static void ContactSupport();

  inline static bool shown = false;
};

}  // namespace game

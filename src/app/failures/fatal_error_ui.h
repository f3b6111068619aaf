// FatalErrorUI tells the player, once, that the game has failed and can't go on.
#pragma once

#include <string>

#include "engine/base/engine_ns.h"

namespace game {

class FatalErrorUI {
 public:
  static void Show();
  static void ContactSupport();

  inline static bool shown = false;

 private:
  static std::string TxtTitle();
  static std::string TxtMessage();
  static std::string TxtContactSupport();
  static std::string TxtQuit();
};

}  // namespace game

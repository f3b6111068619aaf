// Shows the code that carries the player's progress to another installation of the game.
#pragma once

#include "engine/base/task.h"
#include "services/ui_app_update.h"

namespace game {

struct UIAccountTransferGuide {
  static Task<void> ShowBlocking() { return UIAppUpdate::SuggestUpdateSoft(); }  // stub: the window with the code
};

}  // namespace game

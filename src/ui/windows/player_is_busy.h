// PlayerIsBusy says that something waits for the player, windows aside, for as long as it lives: nothing comes unasked.
#pragma once

#include "ui/ui.h"

namespace game {

class [[nodiscard]] PlayerIsBusy {
 public:
  PlayerIsBusy() { UI::SetUserInteractionRequiredFlag(true); }
  PlayerIsBusy(const PlayerIsBusy&) = delete;
  PlayerIsBusy& operator=(const PlayerIsBusy&) = delete;
  ~PlayerIsBusy() { UI::SetUserInteractionRequiredFlag(false); }
};

}  // namespace game

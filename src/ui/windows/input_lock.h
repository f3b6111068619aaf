// InputLock keeps the player from tapping windows for as long as it lives. As a field of a window, or a local of its
// routine, it is given back however these end.
#pragma once

#include "ui/ui.h"

namespace game {

class [[nodiscard]] InputLock {
 public:
  InputLock() { UI::EnableInput(false); }
  InputLock(const InputLock&) = delete;
  InputLock& operator=(const InputLock&) = delete;
  ~InputLock() { UI::EnableInput(true); }
};

}  // namespace game

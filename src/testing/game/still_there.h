// What a player has come for may be gone after an update. Their way ends there, and the game goes on.
#pragma once

#include "engine/base/error.h"

namespace game {

template <class T>
T& StillThere(T* found) {
  if (!found) throw engine::Error("What the player has come for is gone");
  return *found;
}

}  // namespace game

// What the player has put in each place that can be decorated.
#pragma once

#include "core/owned.h"

namespace game {

struct DecorState {
  class Storage {};  // stub: kept in the save
  inline static Owned<Storage> storage;
};

}  // namespace game

// What the player has put in each slot for battle pass decor.
#pragma once

#include "core/owned.h"

namespace game {

class Configs;

struct BattlePassDecorState {
  class Storage {  // stub: kept in the save
   public:
    explicit Storage(Configs&) {}
  };
  inline static Owned<Storage> storage;
};

}  // namespace game

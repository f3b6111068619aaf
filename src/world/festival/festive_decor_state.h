// What the player has put in each slot for festive decor.
#pragma once

#include "core/owned.h"
#include "engine/base/event.h"

namespace game {

class Configs;

// stub: the script function GetReplaceableFestiveDecorPlaceholder
struct FestiveDecorState {
  class Storage {  // stub: kept in the save
   public:
    explicit Storage(Configs&) {}
  };
  inline static Owned<Storage> storage;
  inline static engine::Event<> OnSelectionChanged;  // stub: raised when the player has chosen
};

}  // namespace game

// WinRewards are the small counters beside a won level's coins: what it has brought to all that runs beside the story,
// with at most one counter of each kind.
#pragma once

#include "ui/place.h"

namespace game {

class M3GameSession;

class WinRewards {
 public:
  static void Show(Place counters, const M3GameSession& game);
};

}  // namespace game

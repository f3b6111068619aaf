// WinRewards are the small counters beside a won level's coins: what it has brought to a race, a live event, a season
// and a tournament, at most one of each.
#pragma once

#include "ui/place.h"

namespace game {

class M3GameSession;

class WinRewards {
 public:
  static void Show(Place counters, const M3GameSession& game);
};

}  // namespace game

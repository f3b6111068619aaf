// UIFlightReward shows rewards that fly to their counters.
#pragma once

#include "common/settled_items.h"
#include "records/progression/rewards.h"

namespace game {

class UIFlightReward {
 public:
  static void Show(const SettledItems& items);  // out of a row of their own
};

}  // namespace game

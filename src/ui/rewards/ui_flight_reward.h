// UIFlightReward shows rewards that fly to their counters.
#pragma once

#include <vector>

#include "records/progression/rewards.h"

namespace game {

class UIFlightReward {
 public:
  static void Show(const std::vector<ItemAmount>& items);  // out of a row of their own
};

}  // namespace game

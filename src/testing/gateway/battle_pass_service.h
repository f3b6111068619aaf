// The servers' schedule of the battle pass: empty, until a test fills it.
#pragma once

#include <vector>

#include "records/net/battle_pass_info.h"

namespace game {

class Gateway;

class BattlePassService {
 public:
  explicit BattlePassService(Gateway& gateway);

  std::vector<BattlePassInfo> seasons;
};

}  // namespace game

// The servers' schedule of mini-events: none are planned unless a test says so, and each player has their own.
#pragma once

#include <vector>

#include "records/net/mesa_info.h"

namespace game {

class Gateway;

class MiniEventsService {
 public:
  explicit MiniEventsService(Gateway& gateway);

  std::vector<MesaInfo> planned;
};

}  // namespace game

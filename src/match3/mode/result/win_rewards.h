// The small counters beside a won level's coins: what it brought to a race, a live event, the battle pass and a
// tournament, at most one of each.
#pragma once

#include <cstdint>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "ui/place.h"

namespace game {

class M3GameSession;

class WinRewards {
 public:
  struct WinRewardItem {
    bool is_empty() const { return icon.empty() || amount == 0; }

    std::string icon;
    std::uint32_t amount = 0;
  };

  static void Show(Place counters, const M3GameSession& game);
};

}  // namespace game

// GoldenTreeGoods is what a pack with a golden tree brings: coins at once, and then some every day.
#pragma once

#include <cstdint>
#include <optional>

#include "common/settled_items.h"

namespace game {

struct GoldenTreeGoods {
  static std::optional<GoldenTreeGoods> FindIn(const SettledItems& goods);  // none: there is no tree

  std::int64_t coins, daily_coins, days;
};

}  // namespace game

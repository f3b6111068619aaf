// Sorts rewards by the way in which windows present them.
#pragma once

#include <vector>

#include "records/shared/shared.h"

namespace game {

class Configs;

struct GvntItems {
  std::uint32_t FirstDressId() const { return dresses.empty() ? 0 : dresses.front().proto_id; }

  std::vector<ItemAmount> decor, dresses, avatars, other;
};

namespace GvntExtensions {
GvntItems SeparateGvntItems(const std::vector<ItemAmount>& rewards, Configs& configs);  // parts of clothes are left out
}

}  // namespace game

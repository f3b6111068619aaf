// Sorts rewards by the way in which windows present them.
#pragma once

#include "common/settled_items.h"

namespace game {

class Configs;

struct GvntItems {
  std::uint32_t FirstDressId() const { return dresses.empty() ? 0 : dresses.front().proto_id; }

  SettledItems decor, dresses, avatars, other;
};

namespace GvntExtensions {
GvntItems SeparateGvntItems(const SettledItems& rewards, Configs& configs);  // parts of clothes are left out
}

}  // namespace game

// DemoBehaviour has two lists that a layout may fill, for whoever looks at it.
#pragma once

#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace game {

class DemoBehaviour : public Component {
 public:
  static constexpr const char* NAME = "demo";
  static void Fields(auto& field) {
    field("wishlist", &DemoBehaviour::wishlist);
    field("points", &DemoBehaviour::points);
  }

  std::vector<std::string> wishlist;
  std::vector<Vec2> points;
};

}  // namespace game

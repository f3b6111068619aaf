// FittingColumn is a vertical group that gets smaller, all in all, while its items need more height than it has. It may
// also get larger while they need less.
#pragma once

#include <algorithm>

#include "engine/base/engine_ns.h"
#include "engine/canvas/layout_group.h"

namespace game {

class FittingColumn final : public VerticalGroup {
 public:
  static constexpr const char* NAME = "fitting_column";

  static void Fields(auto& field) {
    VerticalGroup::Fields(field);
    field("largest", &FittingColumn::largest);
  }

  void Arrange() override {
    const Vec2 wanted = PreferredSize();
    const float wide = std::clamp(Room().width / std::max(1.0f, wanted.x), 1.0f, largest);
    const float scale = std::min(wide, Room().height / std::max(1.0f, wanted.y));
    if (scale != Placement().LocalScale().x) Placement().SetLocalScale({scale, scale, 1});
    VerticalGroup::Arrange();
  }

  float largest = 1;  // scale; 1: it doesn't grow
};

}  // namespace game

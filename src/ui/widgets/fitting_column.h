// FittingColumn is a vertical group that gets smaller, all in all, while its items need more height than it has.
#pragma once

#include <algorithm>

#include "engine/base/engine_ns.h"
#include "engine/canvas/layout_group.h"

namespace game {

class FittingColumn final : public VerticalGroup {
 public:
  static constexpr const char* kName = "fitting_column";

  void Arrange() override {
    const float scale = std::min(1.0f, Room().height / std::max(1.0f, PreferredSize().y));
    if (scale != Placement().LocalScale().x) Placement().SetLocalScale({scale, scale, 1});
    VerticalGroup::Arrange();
  }
};

}  // namespace game

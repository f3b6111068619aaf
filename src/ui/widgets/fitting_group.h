// FittingColumn and FittingRow are groups that get smaller, all in all, while their items need more length than there
// is. They may also get larger while these need less.
#pragma once

#include <algorithm>
#include <type_traits>

#include "engine/base/engine_ns.h"
#include "engine/canvas/layout_group.h"

namespace game {

template <class Group>
class FittingGroup final : public Group {
  static constexpr bool IS_ROW = std::is_same_v<Group, HorizontalGroup>;

 public:
  static constexpr const char* NAME = IS_ROW ? "fitting_row" : "fitting_column";

  static void Fields(auto& field) {
    Group::Fields(field);
    field("largest", &FittingGroup::largest);
  }

  void Arrange() override {
    const Vec2 wanted = this->PreferredSize();
    const float wide = this->Room().width / std::max(1.0f, wanted.x),
                high = this->Room().height / std::max(1.0f, wanted.y);
    const float along = IS_ROW ? wide : high, across = IS_ROW ? high : wide;
    const float scale = std::min(along, std::clamp(across, std::min(1.0f, largest), largest));
    if (scale != this->Placement().LocalScale().x) this->Placement().SetLocalScale({scale, scale, 1});
    Group::Arrange();
  }

  float largest = 1;  // scale; 1: it doesn't grow
};

using FittingColumn = FittingGroup<VerticalGroup>;
using FittingRow = FittingGroup<HorizontalGroup>;

}  // namespace game

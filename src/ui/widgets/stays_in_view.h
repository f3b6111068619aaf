// StaysInView shifts its rectangle sideways as far as it must for all of it to be on the screen: a bubble at an icon
// near the edge. Its tail stands beside it in the layout, and stays.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"

namespace game {

class StaysInView final : public Component {
 public:
  static constexpr const char* NAME = "stays_in_view";
  static constexpr float MARGIN = 10;
  static void Fields(auto&) {}

  void OnEnabled() override { Update(); }
  void Update() override;
};

}  // namespace game

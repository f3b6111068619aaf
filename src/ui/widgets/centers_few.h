// CentersFew keeps what a horizontal group holds in the middle of its parent while it is too little to scroll: it
// widens the group's padding until the group is as wide as the view.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"

namespace game {

class CentersFew final : public Component {
 public:
  static constexpr const char* NAME = "centers_few";
  static void Fields(auto&) {}

  void OnEnabled() override { LateUpdate(); }
  void LateUpdate() override;

 private:
  float added = 0;  // on either side
};

}  // namespace game

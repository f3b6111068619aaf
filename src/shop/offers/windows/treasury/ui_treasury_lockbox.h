// The box that a step of a treasury gives. It shows what has been granted.
#pragma once

#include "common/settled_items.h"
#include "progression/rewards/step_box.h"

namespace game {

class UITreasuryLockbox final : public UIStepBox {
 public:
  static constexpr const char* NAME = "UITreasuryLockbox";

  static void ShowReward(std::function<void()> start_animation, std::function<void()> end, Vec3 start_position,
                         SettledItems rewards, int lockbox_icon_index);
};

}  // namespace game

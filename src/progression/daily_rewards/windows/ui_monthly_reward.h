// UIMonthlyReward opens the box of a milestone of the monthly bar. Its contents have been granted already.
#pragma once

#include <functional>

#include "common/settled_items.h"
#include "ui/rewards/ui_gift_box.h"
#include "ui/widgets/ui_avatar_spec.h"

namespace game {

class UIMonthlyReward final : public UIGiftBox, public UIWindowWithAvatar {
 public:
  static constexpr const char* NAME = "UIMonthlyReward";

  static void ShowReward(SettledItems rewards, std::function<void()> start_animation, std::function<void()> end,
                         Vec3 start_position, int index);

  void Start() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("wonder"); }

 private:
  int index = 0;  // of the milestone: each has a box of its own
};

}  // namespace game

// The box that a step of a treasury gives. It shows what has been granted.
#pragma once

#include "ui/rewards/ui_gift_box.h"
#include "ui/widgets/ui_avatar_spec.h"

namespace game {

class UITreasuryLockbox final : public UIGiftBox, public UIWindowWithAvatar {
 public:
  static constexpr const char* kName = "UITreasuryLockbox";

  static void ShowReward(std::function<void()> start_animation, std::function<void()> end, Vec3 start_position,
                         std::vector<ItemAmount> rewards, int lockbox_icon_index);

  void Start() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("pleased"); }

 private:
  int lockbox_icon_index = 0;
};

}  // namespace game

// UIStepBox is the box that a step of a track, a treasury or a daily quest gives, with the mapmaker beside it. It
// flies in from the step, or else from the foot of the screen.
#pragma once

#include "common/settled_items.h"
#include "ui/rewards/ui_gift_box.h"
#include "ui/widgets/ui_avatar_spec.h"

namespace game {

class UIStepBox : public UIGiftBox, public UIWindowWithAvatar {
 public:
  void Start() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("happy"); }

 protected:
  void Fill(int look, SettledItems rewards, std::optional<Vec3> step, std::function<void()> and_then);

  int lockbox_index = 0;
};

}  // namespace game

// The box of boosters that a step of a season gives.
#pragma once

#include "ui/rewards/ui_gift_box.h"
#include "ui/widgets/ui_avatar_spec.h"

namespace game {

class UIBattlePassBoosterBox final : public UIGiftBox, public UIWindowWithAvatar {
 public:
  static constexpr const char* kName = "UIBattlePassBoosterBox";

  // It shows what has been granted. The box flies in from the source, or else from the foot of the screen.
  static void Show(int lockbox_index, std::vector<ItemAmount> rewards, const SceneObject* source,
                   std::function<void()> and_then);

  void Start() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("pleased"); }

 private:
  int lockbox_index = 0;
};

}  // namespace game

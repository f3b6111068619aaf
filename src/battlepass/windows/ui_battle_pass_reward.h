// Shows one thing that the player has won, with the heroine being glad of it.
#pragma once

#include "battlepass/season_window.h"
#include "ui/widgets/ui_avatar_spec.h"
#include "ui/windows/ui_window_base.h"
#include "world/wardrobe/clothes_reward.h"

namespace game {

class UIBattlePassReward final : public UIWindowBase, public UIWindowWithAvatar, public UIBattlePassRewardBase {
 public:
  void Start() override;
  void OnBackgroundClick() override { CloseSelf(); }
  bool OnAndroidBack() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("win", "win_reward_idle"); }
};

// Offers to wear the new avatar at once.
class UIBattlePassAvatarReward final : public UIWindowBase, public UIBattlePassRewardBase {
 public:
  static constexpr const char* NAME = "UIBattlePassAvatarReward";

  void Start() override;
  bool OnAndroidBack() override;

 private:
  void SetNewAvatar();
};

class UIBattlePassDressReward final : public UIClothesReward {
 public:
  static constexpr const char* NAME = "UIBattlePassDressReward";
};

}  // namespace game

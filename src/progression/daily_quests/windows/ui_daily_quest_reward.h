// The box that a step of a daily quest gives, with the mapmaker beside it.
#pragma once

#include "ui/rewards/ui_gift_box.h"
#include "ui/widgets/ui_avatar_spec.h"

namespace game {

class UIDailyQuestReward final : public UIGiftBox, public UIWindowWithAvatar {
 public:
  static constexpr const char* kName = "UIDailyQuestReward";

  // The box flies in from the source, or else from the foot of the screen.
  static void Show(int lockbox_index, std::vector<ItemAmount> rewards, std::function<void()> collect_reward,
                   const SceneObject* src_tfm, std::function<void()> and_then);

  void Start() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("pleased"); }

 private:
  int lockbox_index = 1;
};

}  // namespace game

// The chest of a chapter's milestone, or of its end.
#pragma once

#include "ui/rewards/ui_gift_box.h"
#include "ui/widgets/ui_avatar_spec.h"

namespace game {

class QuestPack;

class UIQuestReward final : public UIGiftBox, public UIWindowWithAvatar {
 public:
  static constexpr const char* NAME = "UIQuestReward";

  // The chest takes off from that place in the world, and the callback is told so.
  static void ShowForPendingReward(QuestPack& pack, std::function<void()> start_animation, Vec3 start_position);
  // The chest's cards have a window of their own, which what follows would cover or take away.
  static bool IsUnderWay();

  void Start() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("cuddle"); }

 private:
  void ShowLook(bool is_chapter_complete);
  void CollectRewards() override;
  void Pay();

  QuestPack* pack = nullptr;
};

}  // namespace game

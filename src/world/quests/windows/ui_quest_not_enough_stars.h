// Says that a task costs more stars than the player has, and leads to the next level.
#pragma once

#include "ui/widgets/ui_avatar_spec.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class LevelSequence;

class UIQuestNotEnoughStars final : public UIWindowBase, public UIWindowWithAvatar {
 public:
  static constexpr const char* NAME = "UIQuestNotEnoughStars";

  void Start() override;
  bool OnAndroidBack() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("determined"); }

  LevelSequence* sequence = nullptr;  // set by whoever opens it

 private:
  void PlayM3Level();
};

}  // namespace game

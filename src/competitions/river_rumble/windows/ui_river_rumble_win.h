// UIRiverRumbleWin congratulates on a river that was crossed, together with those who share the prize.
#pragma once

#include "ui/widgets/ui_avatar_spec.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class RiverRumble;

class UIRiverRumbleWin final : public UIWindowBase, public UIWindowWithAvatar {
 public:
  static constexpr const char* NAME = "UIRiverRumbleWin";

  void Start() override;
  bool OnAndroidBack() override {
    CloseSelf();
    return true;
  }
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("win", "win_reward_idle"); }

  const RiverRumble* rr = nullptr;

 private:
  void SetOpponents(std::uint32_t count);
};

}  // namespace game

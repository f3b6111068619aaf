// UIRainbowRaceStart says that the player's race for rainbows has begun, whoever holds it, and what comes with it.
#pragma once

#include <functional>

#include "common/settled_items.h"
#include "ui/widgets/ui_avatar_spec.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIRainbowRaceStart : public UIWindowBase, public UIWindowWithAvatar {
 public:
  void Start() override;
  void OnBackgroundClick() override { Next(); }
  bool OnAndroidBack() override {
    Next();
    return true;
  }
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("late"); }

  std::function<void()> on_close;  // for the table that follows

 protected:
  virtual SettledItems GetWelcomeReward() const = 0;
  virtual void OpenTable(bool wait_other_ui) = 0;

 private:
  void ShowReward();
  void Next();

  bool is_left = false;
};

}  // namespace game

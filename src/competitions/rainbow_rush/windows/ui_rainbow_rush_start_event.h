// Says that the player's first race has begun, and what comes with it.
#pragma once

#include <functional>

#include "ui/widgets/ui_avatar_spec.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class RainbowRush;

class UIRainbowRushStartEvent final : public UIWindowBase, public UIWindowWithAvatar {
 public:
  static constexpr const char* kName = "UIRainbowRushStartEvent";
  static void Open(RainbowRush& rush, std::function<void()> on_close, bool wait_other_ui);

  void Start() override;
  void OnBackgroundClick() override { Next(); }
  bool OnAndroidBack() override {
    Next();
    return true;
  }
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("event_window"); }

  RainbowRush* rush = nullptr;     // there before the window starts
  std::function<void()> on_close;  // for the table that follows

 private:
  void Next();
};

}  // namespace game

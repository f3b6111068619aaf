// Invites the player to a derby. Their first race begins whichever way they leave.
#pragma once

#include "ui/windows/ui_window_base.h"

namespace game {

class UIRaceIntroScreenWinter22 final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIRaceIntroScreenWinter22";

  void Start() override;
  void OnBackgroundClick() override { OnCloseBtn(); }
  bool OnAndroidBack() override;

 private:
  void OnStartRace();
  void OnCloseBtn();
};

}  // namespace game

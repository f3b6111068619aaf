// A win streak's own window: how far it has come, and the way to the next level.
#pragma once

#include <string>
#include <string_view>

#include "ui/windows/ui_window_base.h"

namespace game {

class WinStreakExt;

class UIWinStreakMainBase : public UIWindowBase {
 public:
  bool OnAndroidBack() override {
    CloseSelf();
    return true;
  }

  WinStreakExt* win_streak = nullptr;  // there before the window starts

 protected:
  void ShowTitleAndButtons(const char* title);  // below the panel
  void ShowTimer();                             // closes the window when it runs out there
  void OnPlay();

  static constexpr std::string_view PANEL = "object_anchor/object_anim/";

 private:
  std::string GetInvitation() const;
};

}  // namespace game

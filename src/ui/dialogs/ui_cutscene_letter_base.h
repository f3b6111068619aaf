// UICutsceneLetterBase is a letter of the story as those who open it see it. The windows that show one ask it whether
// the screen is dimmed.
#pragma once

#include <functional>
#include <string>

#include "ui/windows/ui_window_base.h"

namespace game {

class UICutsceneLetterBase : public UIWindowBase {
 public:
  static bool ShouldUseBackgroundTint() { return use_background_tint; }

  inline static bool use_background_tint = false;  // while a story item is being looked at

  std::string title, text, signature;
  std::function<void()> on_close;  // once, however it is closed
  bool auto_skip = false;
  bool addition_effect = true;
};

}  // namespace game

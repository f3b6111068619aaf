// The book with the chapter's tasks.
#pragma once

#include "ui/windows/ui_window_base.h"
#include "world/hud/ui_idle_hud_base.h"

namespace game {

class UIQuestList final : public UIWindowBase {  // stub: the window
 public:
  static constexpr const char* kName = "UIQuestList";

  void OnCreated() override { AddCloseCb(UIIdleHudBase::Show); }
};

}  // namespace game

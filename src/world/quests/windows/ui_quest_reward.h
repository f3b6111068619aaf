// Opens a chest of the chapter.
#pragma once

#include "ui/windows/ui_window_base.h"

namespace game {

class UIQuestReward final : public UIWindowBase {  // stub: the window
 public:
  static constexpr const char* kName = "UIQuestReward";
};

}  // namespace game

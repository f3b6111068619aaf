// Tells of a new task.
#pragma once

#include "ui/windows/ui_window_base.h"

namespace game {

class UIQuestNewTaskLabel final : public UIWindowBase {  // stub: the window
 public:
  static constexpr const char* kName = "UIQuestNewTaskLabel";

  inline static bool is_loading = false;
};

}  // namespace game

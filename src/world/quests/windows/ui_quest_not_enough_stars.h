// Tells that stars are won in levels.
#pragma once

#include "ui/windows/ui_window_base.h"

namespace game {

class LevelSequence;

class UIQuestNotEnoughStars final : public UIWindowBase {  // stub: the window
 public:
  static constexpr const char* kName = "UIQuestNotEnoughStars";

  LevelSequence* sequence = nullptr;
};

}  // namespace game

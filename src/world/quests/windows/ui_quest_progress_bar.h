// Fills the chapter's bar.
#pragma once

#include "ui/windows/ui_window_base.h"

namespace game {

class QuestPack;
class QuestSystem;

class UIQuestProgressBar final : public UIWindowBase {  // stub: the window
 public:
  static constexpr const char* kName = "UIQuestProgressBar";

  QuestSystem* quests = nullptr;
  QuestPack* pack = nullptr;
};

}  // namespace game

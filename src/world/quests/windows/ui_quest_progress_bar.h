// Shows the chapter's bar grow by what the player has just done, and goes again. A chest that the bar has reached
// jumps, and flies into the reward's window.
#pragma once

#include "ui/windows/ui_window_base.h"

namespace game {

class QuestPack;
class QuestSystem;
class UIWidgetQuestProgressBar;

class UIQuestProgressBar final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIQuestProgressBar";
  static constexpr float DELAY = 0.5f;
  static constexpr float BAR_TWEEN_TIME = 0.25f;
  static constexpr float HOLDING_TIME = 0.25f;
  static constexpr float MILESTONES_SHOWING_TIME = 1;

  void Start() override;
  void OnBackgroundClick() override { UserTryClose(); }
  bool OnAndroidBack() override;

  // Whoever opens the window sets what follows.
  QuestSystem* quests = nullptr;
  QuestPack* pack = nullptr;

 private:
  Task<void> Progress();
  Task<void> NoProgress(bool smooth);
  bool HasChestToOpen() const;
  Task<void> BouncePendingMilestone();
  void OpenUIQuestReward();
  void UserTryClose();

  Ref<UIWidgetQuestProgressBar> bar;
  Routine script;
};

}  // namespace game

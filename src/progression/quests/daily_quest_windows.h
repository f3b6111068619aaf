// What shows the quest of the day.
#pragma once

#include <functional>
#include <optional>

#include "ui/windows/ui_window_base.h"

namespace game {

class DailyQuest;

class UIDailyQuestStartOrange final : public UIWindowBase {  // stub: tells of a new quest
 public:
  static constexpr const char* kName = "UIDailyQuestStartOrange";
};

class UIDailyQuestRewards final : public UIWindowBase {  // stub: lists its rewards
 public:
  static constexpr const char* kName = "UIDailyQuestRewards";
};

struct QuestProgressDataQuestAnimation {  // stub: how far the bar has been shown
  DailyQuest* quest = nullptr;
};

// The quest's bar in the HUD.
class UIDailyQuestProgress final : public Component {
 public:
  using Action = std::function<void()>;

  void Init() { Owner().SetActive(false); }  // stub: shows while there is a quest
  void PlayProgress(const Action& on_complete, const Action& /*on_failure*/) {
    on_complete();
  }  // stub: fills, and gives rewards

  std::optional<QuestProgressDataQuestAnimation> data;
  bool in_animation = false;
};

}  // namespace game

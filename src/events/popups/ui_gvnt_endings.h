// The windows at the end of an event. An ending window tells of it and leads back in; a notice asks whether the player
// is done, and only then is the ending confirmed. The confirmations tell how it went and confirm it however they close.
#pragma once

#include <string>

#include "events/windows/role_windows.h"

namespace game {

class GvntWithQuestRewards;

class UIGvntEnding final : public UIGvntBase {
 public:
  static constexpr const char* NAME = "UIGvntEnding";

  void SafeStart() override;
  void OnBackgroundClick() override { OnExit(); }

 private:
  void GoToEvent();
  void OnExit();
};

// The quest board's notice has its parts elsewhere, and leads back by the progress of its main track.
class UIGvntEndingNotice final : public UIGvntBase {
 public:
  struct Row {
    std::string panel, title, text, question, green_btn, red_btn;
    bool is_of_quest_board = false;
  };

  void SafeStart() override;
  void OnBackgroundClick() override {}

  const Row* row = nullptr;

 private:
  void OnStay();
  void OnExit();
};

class UIGvntQuestTasksEnding final : public UIGvntBase {
 public:
  static constexpr const char* NAME = "UIGvntQuestTasksEnding";

  void SafeStart() override;
  void OnBackgroundClick() override { OnExit(); }
  bool OnAndroidBack() override;

 private:
  void OnExit();

  bool can_exchange = false;
};

class UIGvntEndingConfirmation : public UIGvntBase {
 public:
  static constexpr const char* NAME = "UIGvntEndingConfirmation";

  void SafeStart() override;
  void OnClose() override;
};

// UIGvntLocationEndingConfirmation ends an event with a place of its own, which the player leaves now.
class UIGvntLocationEndingConfirmation final : public UIGvntEndingConfirmation {
 public:
  static constexpr const char* NAME = "UIGvntLocationEndingConfirmation";

  void OnClose() override;

 private:
  static void OnCloseUICongratulations(GvntBase& event);
};

}  // namespace game

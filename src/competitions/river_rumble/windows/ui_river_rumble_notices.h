// The windows in which the river rumble speaks to the player. They are one class: texts, a button, perhaps a timer, and
// what follows when the player has pressed the button or turned away.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "ui/windows/ui_window_base.h"

namespace game {

class RiverRumble;
class RiverRumbleHub;
struct ProtoRiverRumble;
struct RiverRumbleTimetableItem;

class UIRiverRumbleNotice final : public UIWindowBase {
 public:
  struct Text {
    std::string path;  // below the panel
    std::string text;
  };
  using Action = std::function<void()>;

  void Start() override;
  void OnClose() override;
  void OnBackgroundClick() override { Answer(on_dismiss); }
  bool OnAndroidBack() override {
    Answer(on_dismiss);
    return true;
  }

  std::vector<Text> texts;
  std::string caption;            // of the button; empty while there is nothing to press
  std::uint32_t finish_time = 0;  // until which the timer runs, if there is one
  bool closes_with_timer = false;
  bool has_prize = false;        // with what a campaign adds to it
  Action on_button, on_dismiss;  // one of them, as it closes; none when the game ends before the player has answered
  Action on_unseen;              // in place of an answer, when the window has failed or was closed before it showed

 private:
  void ShowTimer();
  void Answer(const Action& action);

  bool is_shown = false, is_answered = false;
};

// A contest is offered, for the first time or again. Start follows when the player has joined it.
struct UIRiverRumbleWelcome {
  using Action = UIRiverRumbleNotice::Action;
  static void Show(RiverRumbleHub& hub, const RiverRumbleTimetableItem& item, Action start, bool wait_other_ui);
  static void Show(RiverRumbleHub& hub, const RiverRumble& rumble, Action start, bool wait_other_ui);
};

// UIRiverRumbleRestart tells a player who has lost to wait for the next round.
struct UIRiverRumbleRestart {
  static void Show(const RiverRumble& rumble, bool wait_other_ui);
};

// The rules.
struct UIRiverRumbleGuide {
  static void Show(const RiverRumble& rumble);
};

// The contest is over.
struct UIRiverRumbleEnd {
  static void Show(const RiverRumble& rumble);
};

// The next level will not count for the contest.
struct UIRiverRumbleWarning {
  using Action = UIRiverRumbleNotice::Action;
  static void Show(const RiverRumble& rumble, Action play, Action cancel);
};

}  // namespace game

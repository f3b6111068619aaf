/*
 * Holds what the streak windows share: title, invitation and buttons, the countdown, and the way
 * on to the next level. A derived window calls ShowTitleAndButtons and ShowTimer from its Start.
 * By then win_streak must be set, as both read it without a test.
 */
#include "competitions/win_streak/windows/ui_win_streak_main_base.h"

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "competitions/win_streak/win_streak.h"
#include "match3/mode/start/level_start_window.h"
#include "ui/place.h"
#include "ui/players/ui_helper.h"
#include "ui/ui.h"
#include "ui/widgets/timer_view.h"
#include "world/next_level.h"

namespace game {

void UIWinStreakMainBase::ShowTitleAndButtons(const char* title) {
  const std::string panel(PANEL);
  Part(panel + "title/text").Write(L::T(title));
  Part(panel + "bottom_message_container/text_enter").Write(GetInvitation());
  Part(panel + "close_btn").OnPress([this] { CloseSelf(); });
  Part(panel + "green_btn").OnPress([this] { OnPlay(); });
  Part(panel + "green_btn/image/text").Write(L::T("Играть"));
}

// With four steps, step 0 promises a first bonus, steps 1 to 3 promise more, and step 4 asks the
// player to keep them all.
std::string UIWinStreakMainBase::GetInvitation() const {
  const std::uint32_t step = win_streak->GetCurStep();
  if (step == 0) return L::T("Пройдите уровень и получите мощный бонус в начале следующего уровня!");
  if (step < win_streak->GetProgressMax())
    return L::T("Играйте без поражений, чтобы получать ещё больше бонусов в начале уровня!");
  return L::T("Играйте без поражений, чтобы сохранить все бонусы в начале уровня!");
}

// A start window waits behind this one. A victory gives way to the next level.
void UIWinStreakMainBase::OnPlay() {
  CloseSelf();
  if (!UI::Exists<LevelStartWindow>()) UIM3Helper::PlayNextLevel(true);
  UI::Close(WindowClass::Named("UIM3VictorySummaryBase"), {.state_mask = UI::Open});
}

void UIWinStreakMainBase::ShowTimer() {
  const Place plate = Part(std::string(PANEL) + "time_counter");
  // A streak that has already run out gets no timer, since running out closes the window; this way
  // it can still be looked at. An endless one has nothing to count down.
  plate.Show(!win_streak->IsInfinite() && win_streak->SecondsLeft(G::time_stamp()) != 0);
  if (!plate->IsActiveSelf()) return;
  TimerView& timer = UIHelper::AddTimerViewWithLeadingMinutes(plate["text"]);
  timer.Init([this] { return win_streak->SecondsLeft(G::time_stamp()); });
  timer.on_time_run_out = [this, &timer] {
    timer.SetEnabled(false);
    CloseSelf();
  };
}

}  // namespace game

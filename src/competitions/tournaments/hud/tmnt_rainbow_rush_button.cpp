/*
 * Keeps the place text, the race plate and the attention mark of the icon in step with the last
 * rainbow rush it was given, and lets a click open either the race or its welcome window.
 */
#include "competitions/tournaments/hud/tmnt_rainbow_rush_button.h"

#include "common/l.h"
#include "common/object_tree.h"
#include "common/platform.h"
#include "competitions/tournaments/tmnt_windows.h"
#include "ui/widgets/timer_view.h"

namespace game {

void TmntRainbowRushButton::InitSpecial() {
  SetTextPlace(last_tmnt ? LastSeenPlace(last_tmnt->Info().id) : 0);
}

void TmntRainbowRushButton::OnAfterCheck(ITmnt&) {
  ShowRacePlate(rush().WasStarted());
}

std::uint32_t TmntRainbowRushButton::TimerSecondsLeft() const {
  return rush().RainbowRushSecondsLeft();
}

void TmntRainbowRushButton::OnTimerRunOut() {
  if (last_tmnt && !TmntExtensions::IsFinished(*last_tmnt)) ReplaceTimerLabel(L::T("Завершено"));
}

void TmntRainbowRushButton::UpdateMark() {
  // last_tmnt has to be tested first, because rush() dereferences it.
  ShowMark(last_tmnt && IsVisible() &&
           (!rush().WasStarted() || rush().status == EnumTmntStatus::Finished || rush().last_place != rush().my_place));
}

void TmntRainbowRushButton::OnClick(ITmnt& any) {
  auto& tmnt = dynamic_cast<TmntRainbowRush&>(any);
  const bool is_offline = Platform::InternetIsTurnedOff(),
             is_race = !TmntExtensions::IsActive(tmnt) || tmnt.WasStarted();
  // Offline, an unfinished race still opens. A completed one, or one the player could still join,
  // gets the offline message instead.
  if (is_offline && (!is_race || tmnt.IsCompleted())) return SayThatOffline(Button());
  TmntHub::MakeRemindPause();
  if (is_race)
    UITmntRainbowRush::OpenFromIdleMode(tmnt);
  else
    UITmntRainbowRushWelcome::Open(tmnt);
}

}  // namespace game

/*
 * Proposes the moment of a reminder for the active streak of one type. An empty DateTime means no
 * reminder: no unlocked streak, a step that does not match the wanted bonus, or a moment not
 * before the streak's end.
 */
#include "competitions/win_streak/win_streak_reminder.h"

#include "common/g.h"
#include "competitions/win_streak/win_streak.h"
#include "competitions/win_streak/win_streak_hub.h"

namespace game {

DateTime NotificationSchedulerWinStreak::SuggestNotificationTime(DateTime min_time) const {
  const auto* const streak = dynamic_cast<const WinStreakExt*>(ws_hub.FindActive(std::uint32_t(ws_type)));
  if (!streak || !streak->IsUnlocked()) return {};  // levels begin without its boosters by now
  if (need_bonus != Bonus::Any && (need_bonus == Bonus::Won) != (streak->GetCurStep() != 0)) return {};
  const std::uint32_t left = streak->SecondsLeft(G::time_stamp());
  // With 100 seconds left, a delay of 30 counted from the end gives 70 seconds from now. This test
  // comes first because the subtraction below is unsigned and would wrap.
  if (counts_from_end && delay >= left) return {};
  const DateTime time = Max(FromNow(counts_from_end ? left - delay : delay), min_time);
  return FromNow(left) > time ? time : DateTime();
}

}  // namespace game

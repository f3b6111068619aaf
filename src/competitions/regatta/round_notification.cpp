/*
 * Suggests when to remind the player of a round, with an empty DateTime standing for no reminder.
 */
#include "competitions/regatta/round_notification.h"

#include "competitions/regatta/regatta_hub.h"

namespace game {

DateTime NotificationSchedulerRegattaRoundStart::SuggestNotificationTime(DateTime min_time) const {
  const DateTime time = AfterTheDelay(min_time);
  const Regatta* const regatta = hub.FindAllowed();
  if (!regatta || !regatta->IsActive() || regatta->IsJoinedRound() || !regatta->CanJoinRound()) return {};
  if (FromNow(regatta->SecondsLeft()) < time || regatta->GetCurrentStage().id != stage_id) return {};
  const std::uint32_t left = regatta->Data().group_leave_time;
  // A round left 7000 ago is still under the minimum of 7200 and gets no reminder.
  return left == 0 || hub.GetTime() - left < MIN_DELAY_AFTER_ROUND_FINISH ? DateTime() : time;
}

}  // namespace game

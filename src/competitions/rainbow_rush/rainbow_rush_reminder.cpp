#include "competitions/rainbow_rush/rainbow_rush_reminder.h"

#include "competitions/rainbow_rush/rainbow_rush_hub.h"

namespace game {

DateTime NotificationSchedulerRainbowRushFinished::SuggestNotificationTime(DateTime min_time) const {
  const RainbowRush* const rush = hub.IsUnlocked() ? hub.FindAllowed() : nullptr;
  const DateTime time = AfterTheDelay(min_time);
  return rush && rush->IsInRace() && FromNow(rush->RainbowRushSecondsLeft()) <= time ? time : DateTime();
}

}  // namespace game

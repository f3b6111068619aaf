/*
 * Suggests times for tournament reminders: each scheduler takes the moment after its delay and
 * checks whether a tournament's state will suit the message then. The schedulers share one lookup,
 * which finds an allowed tournament only if it will still be running at that moment. An empty
 * DateTime means no reminder.
 */
#include "competitions/tournaments/tmnt_reminders.h"

#include "common/g.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "core/time/time_utils.h"

namespace game {
namespace {

DateTime LocalDateOf(std::uint32_t stamp) {
  return ToDateTime(stamp);
}

}  // namespace

const ITmnt* NotificationSchedulerOfTmnt::FindRunningAt(DateTime time) const {
  const ITmnt* const tmnt = tmnt_hub.IsUnlocked() ? tmnt_hub.FindAllowed(tmnt_type) : nullptr;
  // The time left is measured now but compared with the reminder's moment: with two hours left, a
  // reminder three hours ahead finds nothing.
  return tmnt && FromNow(tmnt->SecondsLeft(G::time_stamp())) > time ? tmnt : nullptr;
}

DateTime NotificationSchedulerTmntFinished::SuggestNotificationTime(DateTime min_time) const {
  if (!tmnt_hub.IsUnlocked()) return {};
  const DateTime time = AfterTheDelay(min_time);
  const TmntPlace* const place = tmnt_hub.GetFinishedPlace(tmnt_type);
  // Unclaimed rewards are reason enough, whatever is running now.
  if (place && tmnt_hub.rewards.HasForTmnt(place->info.id)) return time;
  const ITmnt* const tmnt = tmnt_hub.FindAllowed(tmnt_type);
  return tmnt && tmnt_hub.HasMetrics(*tmnt) && !FindRunningAt(time) ? time : DateTime();
}

DateTime NotificationSchedulerTmntContinues::SuggestNotificationTime(DateTime min_time) const {
  const DateTime time = AfterTheDelay(min_time);
  const ITmnt* const tmnt = FindRunningAt(time);
  if (!tmnt) return {};
  if (tmnt_day == ANY_DAY) return time;
  // Day 0 is the date of ctime itself.
  const DateTime day =
      tmnt_day == LAST_DAY ? LocalDateOf(tmnt->Info().ftime) : LocalDateOf(tmnt->Info().ctime).AddDays(tmnt_day);
  return TimeUtils::IsSameDay(time, day) ? time : DateTime();
}

DateTime NotificationSchedulerTmntIndividualInterimReward::SuggestNotificationTime(DateTime min_time) const {
  const DateTime time = AfterTheDelay(min_time);
  const auto* const tmnt = dynamic_cast<const TmntIndividual*>(FindRunningAt(time));
  const auto* const place = tmnt ? dynamic_cast<const TmntPlaceIndividual*>(tmnt_hub.FindPlace(*tmnt)) : nullptr;
  if (!place) return {};
  const TmntIndividual::GoldenGoal goal = tmnt->GetCurrentGoldenMedalsReward(place->league);
  if (!goal.reward || goal.index != reward_index) return {};
  // With a goal of 50 medals and 46 collected, 4 are missing, so a medals_left of 4 or more
  // passes.
  return medals_left >= std::int32_t(goal.reward->medals) - tmnt->GetGoldenMedalsCount() ? time : DateTime();
}

}  // namespace game

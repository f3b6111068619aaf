/*
 * Picks reminder times from the clock and the configured windows alone. One scheduler aims at
 * today's window or tomorrow's; the other first finds a time around the weekend and then moves a
 * midweek result to Friday.
 */
#include "services/notifications/calendar_schedulers.h"

namespace game {
namespace {

constexpr int SUNDAY = 0, MONDAY = 1, FRIDAY = 5, SATURDAY = 6;

}  // namespace

DateTime NotificationSchedulerCouchPotato::SuggestNotificationTime(DateTime min_time) const {
  const DateTime now = GetLocalTime(), floor = GetLocalTimeNoEarlier(min_time);
  const DailyHours today(span, now);
  if (now > today.since || floor > today.until) return today.since.AddDays(1);
  // With a window from 19:00 and a delay of two hours, 15:00 gives 19:00 and 18:00 gives 20:00,
  // unless min_time is later.
  return Max(Max(today.since, now.AddSeconds(delay)), floor);
}

// What has to keep its distance beyond the weekend waits for the next one.
DateTime NotificationSchedulerUnderTheWeekend::SuggestNotificationTime(DateTime min_time) const {
  const DateTime time = FindTime(min_time);
  const int weekday = time.Weekday();
  const bool is_midweek = MONDAY <= weekday && weekday < FRIDAY;
  // A Tuesday is 5 - 2 = 3 days before the Friday whose opening hour is taken.
  return is_midweek ? DailyHours(friday_time, time.AddDays(FRIDAY - weekday)).since : time;
}

DateTime NotificationSchedulerUnderTheWeekend::FindTime(DateTime min_time) const {
  const DateTime now = GetLocalTime(), soon = now.AddSeconds(delay);
  const auto for_friday = [&](int weekday) {
    return Max(DailyHours(friday_time, now.AddDays(FRIDAY - weekday)).since, min_time);
  };
  const auto for_saturday = [&](int weekday) {
    return Max(DailyHours(saturday_time, now.AddDays(SATURDAY - weekday)).since, min_time);
  };

  switch (now.Weekday()) {
    // for_friday(MONDAY) adds four days, which is Thursday when counted from Sunday, so one more
    // is needed. From Saturday it takes two more.
    case SUNDAY: return for_friday(MONDAY).AddDays(1);
    case FRIDAY: {
      const DailyHours today(friday_time, now);
      if (soon < today.since) return for_friday(FRIDAY);
      return soon <= today.until ? soon : for_saturday(FRIDAY);
    }
    case SATURDAY: {
      const DailyHours today(saturday_time, now);
      if (soon < today.since) return for_saturday(SATURDAY);
      return soon <= today.until ? soon : for_friday(MONDAY).AddDays(2);
    }
    default: return for_friday(now.Weekday());
  }
}

}  // namespace game

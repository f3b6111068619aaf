#include "services/notifications/calendar_schedulers.h"

namespace game {
namespace {

constexpr int SUNDAY = 0, MONDAY = 1, FRIDAY = 5, SATURDAY = 6;

}  // namespace

DateTime NotificationSchedulerCouchPotato::SuggestNotificationTime(DateTime min_time) const {
  const DateTime now = GetLocalTime(), floor = GetLocalTimeNoEarlier(min_time);
  const DailyHours today(span, now);
  if (now > today.since || floor > today.until) return today.since.AddDays(1);
  return Max(Max(today.since, now.AddSeconds(delay)), floor);
}

DateTime NotificationSchedulerUnderTheWeekend::SuggestNotificationTime(DateTime min_time) const {
  const DateTime now = GetLocalTime(), soon = now.AddSeconds(delay);
  const auto for_friday = [&](int weekday) {
    return Max(DailyHours(friday_time, now.AddDays(FRIDAY - weekday)).since, min_time);
  };
  const auto for_saturday = [&](int weekday) {
    return Max(DailyHours(saturday_time, now.AddDays(SATURDAY - weekday)).since, min_time);
  };

  switch (now.Weekday()) {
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

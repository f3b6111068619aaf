#include "services/notifications/calendar_schedulers.h"

namespace game {
namespace {

constexpr int kSunday = 0, kMonday = 1, kFriday = 5, kSaturday = 6;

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
    return Max(DailyHours(friday_time, now.AddDays(kFriday - weekday)).since, min_time);
  };
  const auto for_saturday = [&](int weekday) {
    return Max(DailyHours(saturday_time, now.AddDays(kSaturday - weekday)).since, min_time);
  };

  switch (now.Weekday()) {
    case kSunday: return for_friday(kMonday).AddDays(1);
    case kFriday: {
      const DailyHours today(friday_time, now);
      if (soon < today.since) return for_friday(kFriday);
      return soon <= today.until ? soon : for_saturday(kFriday);
    }
    case kSaturday: {
      const DailyHours today(saturday_time, now);
      if (soon < today.since) return for_saturday(kSaturday);
      return soon <= today.until ? soon : for_friday(kMonday).AddDays(2);
    }
    default: return for_friday(now.Weekday());
  }
}

}  // namespace game

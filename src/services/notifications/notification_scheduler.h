// A scheduler looks at its feature and says when one kind of reminder would be of use. It keeps no state. Times are
// local, delays are seconds.
#pragma once

#include <cstdint>
#include <functional>

#include "core/time/date_time.h"

namespace game {

struct ConfLocalTimeRange;

using LocalTimeSource = std::function<DateTime()>;

// DailyHours is a daily window, placed on one day.
struct DailyHours {
  DailyHours(const ConfLocalTimeRange& range, DateTime day);
  bool Contains(DateTime time) const { return since <= time && time <= until; }

  DateTime since, until;
};

class NotificationScheduler {
 public:
  explicit NotificationScheduler(LocalTimeSource time_source, std::uint32_t delay = 0)
      : GetLocalTime(std::move(time_source)), delay(delay) {}
  virtual ~NotificationScheduler() = default;

  // SuggestNotificationTime gives the empty date when the reminder makes no sense now.
  virtual DateTime SuggestNotificationTime(DateTime min_time) const = 0;

  const LocalTimeSource GetLocalTime;

 protected:
  DateTime GetLocalTimeNoEarlier(DateTime min_time) const { return Max(min_time, GetLocalTime()); }
  DateTime FromNow(double seconds) const { return GetLocalTime().AddSeconds(seconds); }
  DateTime AfterTheDelay(DateTime min_time) const { return Max(FromNow(delay), min_time); }

  const std::uint32_t delay;  // from the end of the session, at the least
};

}  // namespace game

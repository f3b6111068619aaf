/*
 * Places a daily window on one day, with both ends counted from the same midnight and in that
 * day's kind.
 */
#include "services/notifications/notification_scheduler.h"

#include "core/time/time_utils.h"
#include "records/settings/notifications.h"

namespace game {
namespace {

DateTime TimeOfDay(DateTime day, std::int32_t hour, std::int32_t minute) {
  // 21:30 becomes 75600 + 1800 = 77400 seconds.
  return TimeUtils::BeginOfDay(day).WithKind(day.Kind()).AddSeconds(hour * 3600.0 + minute * 60.0);
}

}  // namespace

DailyHours::DailyHours(const ConfLocalTimeRange& range, DateTime day)
    : since(TimeOfDay(day, range.since_h, range.since_m)), until(TimeOfDay(day, range.until_h, range.until_m)) {}

}  // namespace game

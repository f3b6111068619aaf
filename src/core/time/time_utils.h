// Interval flags and calendar questions. Days, hours and weeks are those of the dates handed in; weeks begin on Monday.
#pragma once

#include <cstdint>

#include "core/time/date_time.h"

namespace game {

// TimeIntervalFlag answers true at most once per interval, and at once when the clock was set back.
class TimeIntervalFlag {
 public:
  explicit TimeIntervalFlag(double interval) : interval(interval) {}

  bool Passed(double stamp) { return Passed(stamp, interval); }
  bool Passed(double stamp, double interval) {
    if (last_stamp != 0 && stamp >= last_stamp && stamp - last_stamp <= interval) return false;
    last_stamp = stamp;
    return true;
  }

  double last_stamp = 0;  // of the last true answer; 0 means never
  double interval;
};

enum class EnumTimeUnit : std::int32_t;  // records/events/rewards_enums.h

namespace TimeUtils {

bool IsSameTimeUnit(DateTime date, DateTime other, EnumTimeUnit unit);
bool IsSameDay(DateTime date, DateTime other);
bool IsSameHour(DateTime date, DateTime other);
bool IsSameMinute(DateTime date, DateTime other);

// The GetSecondsTillEnd functions count from date to the end of the unit that holds other; never below 0.
std::uint32_t GetSecondsTillEndOfTimeUnit(DateTime date, DateTime other, EnumTimeUnit unit);
std::uint32_t GetSecondsTillEndOfMinute(DateTime date, DateTime other);
std::uint32_t GetSecondsTillEndOfHour(DateTime date, DateTime other);
std::uint32_t GetSecondsTillEndOfDay(DateTime date, DateTime other);

// The BeginOf functions give dates without a zone.
DateTime BeginOfDay(DateTime date);
DateTime BeginOfHour(DateTime date);
DateTime BeginOfMinute(DateTime date);
DateTime BeginOfWeek(DateTime date);

}  // namespace TimeUtils

}  // namespace game

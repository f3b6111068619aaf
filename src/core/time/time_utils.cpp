/*
 * Cuts dates down to the start of their minute, hour, day or week, and answers everything else
 * from those starts: two dates share a unit when their starts are equal, and a unit ends one
 * length behind its start.
 */
#include "core/time/time_utils.h"

#include <algorithm>

#include "engine/base/numbers.h"

namespace game::TimeUtils {
namespace {

// Takes off the ticks that lie beyond the last full multiple of the unit; the kind that came in is
// dropped.
DateTime BeginOf(DateTime date, std::int64_t seconds) {
  const std::int64_t unit = seconds * DateTime::TICKS_PER_SECOND;
  return {date.Ticks() - date.Ticks() % unit, DateKind::Unspecified};
}

std::uint32_t SecondsTill(DateTime end, DateTime date) {
  // The floor of 0 has to come before the cast: -5 would become 4294967291.
  return std::uint32_t(std::max(0, engine::ToInt(ToStamp(end)) - engine::ToInt(ToStamp(date))));
}

}  // namespace

// The records name these units, and lie above this room.
constexpr EnumTimeUnit MINUTE_UNIT{0}, HOUR_UNIT{1};

bool IsSameTimeUnit(DateTime date, DateTime other, EnumTimeUnit unit) {
  if (unit == MINUTE_UNIT) return IsSameMinute(date, other);
  if (unit == HOUR_UNIT) return IsSameHour(date, other);
  // Every unit but minute and hour counts as a day.
  return IsSameDay(date, other);
}

bool IsSameDay(DateTime date, DateTime other) {
  return BeginOfDay(date) == BeginOfDay(other);
}
bool IsSameHour(DateTime date, DateTime other) {
  return BeginOfHour(date) == BeginOfHour(other);
}
bool IsSameMinute(DateTime date, DateTime other) {
  return BeginOfMinute(date) == BeginOfMinute(other);
}

std::uint32_t GetSecondsTillEndOfTimeUnit(DateTime date, DateTime other, EnumTimeUnit unit) {
  if (unit == MINUTE_UNIT) return GetSecondsTillEndOfMinute(date, other);
  if (unit == HOUR_UNIT) return GetSecondsTillEndOfHour(date, other);
  return GetSecondsTillEndOfDay(date, other);
}

std::uint32_t GetSecondsTillEndOfMinute(DateTime date, DateTime other) {
  return SecondsTill(BeginOfMinute(other).AddSeconds(60), date);
}
std::uint32_t GetSecondsTillEndOfHour(DateTime date, DateTime other) {
  return SecondsTill(BeginOfHour(other).AddSeconds(3600), date);
}
std::uint32_t GetSecondsTillEndOfDay(DateTime date, DateTime other) {
  return SecondsTill(BeginOfDay(other).AddDays(1), date);
}

DateTime BeginOfDay(DateTime date) {
  return BeginOf(date, 86'400);
}
DateTime BeginOfHour(DateTime date) {
  return BeginOf(date, 3600);
}
DateTime BeginOfMinute(DateTime date) {
  return BeginOf(date, 60);
}
DateTime BeginOfWeek(DateTime date) {
  // The term counts the days since Monday: Wednesday, 3, gives 2, and Sunday, 0, gives 6, so
  // Sunday ends its week.
  return BeginOfDay(date).AddDays(-((date.Weekday() + 6) % 7));
}

}  // namespace game::TimeUtils

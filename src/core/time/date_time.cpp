/*
 * Keeps time as ticks of 100 ns and turns it into calendar fields, Unix stamps and other zones.
 * The calendar comes from std::chrono, counted in days from the Unix epoch, and the zone from
 * localtime_r. The kind decides whether ToUtc and ToLocal shift the ticks. UtcNow reads
 * device_clock, and Now builds on it, so a clock put there moves both.
 */
#include "core/time/date_time.h"

#include <chrono>
#include <cmath>
#include <ctime>

namespace game {
namespace {

std::int64_t SystemMicroseconds() {
  using namespace std::chrono;
  return duration_cast<microseconds>(system_clock::now().time_since_epoch()).count();
}

std::chrono::year_month_day Calendar(std::int64_t ticks) {
  // Division cuts towards zero, so a moment before 1970 inside a day needs one day less: one tick
  // before the epoch is day -1, December 31, 1969.
  const auto days = (ticks - DateTime::UNIX_EPOCH_TICKS) / (86'400 * DateTime::TICKS_PER_SECOND) -
                    ((ticks - DateTime::UNIX_EPOCH_TICKS) % (86'400 * DateTime::TICKS_PER_SECOND) < 0 ? 1 : 0);
  return std::chrono::sys_days(std::chrono::days(days));
}

// ZoneOffset gives the seconds by which local time is ahead of UTC at a moment given in Unix seconds of UTC.
std::int64_t ZoneOffset(std::int64_t unix_seconds) {
  const std::time_t moment = unix_seconds;
  std::tm local{};
  localtime_r(&moment, &local);
  // This is the offset at that moment, with summer time if it applied then.
  return local.tm_gmtoff;
}

std::int64_t UnixSeconds(std::int64_t ticks) {
  return (ticks - DateTime::UNIX_EPOCH_TICKS) / DateTime::TICKS_PER_SECOND;
}

}  // namespace

std::int64_t (*device_clock)() = SystemMicroseconds;

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, DateKind kind) : kind(kind) {
  using namespace std::chrono;
  const sys_days date =
      year_month_day(std::chrono::year(year), std::chrono::month(unsigned(month)), std::chrono::day(unsigned(day)));
  // Days, hours, minutes and seconds beyond their range carry over: April 31 is May 1, and hour 24
  // is the next midnight. The month must be from 1 to 12.
  const std::int64_t seconds =
      date.time_since_epoch().count() * std::int64_t{86'400} + hour * 3600 + minute * 60 + second;
  ticks = UNIX_EPOCH_TICKS + seconds * TICKS_PER_SECOND;
}

DateTime DateTime::UtcNow() {
  return {UNIX_EPOCH_TICKS + device_clock() * 10, DateKind::Utc};
}
DateTime DateTime::Now() {
  return UtcNow().ToLocal();
}

int DateTime::Year() const {
  return int(Calendar(ticks).year());
}
int DateTime::Month() const {
  return int(unsigned(Calendar(ticks).month()));
}
int DateTime::Day() const {
  return int(unsigned(Calendar(ticks).day()));
}

DateTime DateTime::AddSeconds(double seconds) const {
  // Rounds to the nearest tick, as a decimal fraction is seldom exact in a double.
  return {ticks + std::int64_t(std::nearbyint(seconds * double(TICKS_PER_SECOND))), kind};
}

DateTime DateTime::ToUtc() const {
  if (kind == DateKind::Utc) return *this;
  // The offset depends on the moment, which depends on the offset: twice is enough outside of a clock change.
  const std::int64_t guess = UnixSeconds(ticks);
  // With a zone two hours ahead, 12:00 is first read as UTC, which gives two hours; the offset is
  // then taken again at 10:00 UTC.
  const std::int64_t offset = ZoneOffset(guess - ZoneOffset(guess));
  return {ticks - offset * TICKS_PER_SECOND, DateKind::Utc};
}

DateTime DateTime::ToLocal() const {
  if (kind == DateKind::Local) return *this;
  return {ticks + ZoneOffset(UnixSeconds(ticks)) * TICKS_PER_SECOND, DateKind::Local};
}

double ToStamp(DateTime date) {
  return date.ToUtc().SecondsSince(UnixEpoch);
}
DateTime ToDateTimeUTC(double stamp) {
  return UnixEpoch.AddSeconds(stamp);
}
DateTime ToDateTime(double stamp) {
  return ToDateTimeUTC(stamp).ToLocal();
}

bool IsValid(DateTime date) {
  // Comparing ignores the kinds, so the bound must move for a local date: two hours ahead of UTC
  // it is 02:00 on January 1, 1970. The epoch itself and a default DateTime are not valid.
  return date > (date.Kind() == DateKind::Local ? UnixEpoch.ToLocal() : UnixEpoch);
}

}  // namespace game

// DateTime is a calendar date and time of day, with the zone it is meant in.
//
// Reading the fields converts nothing; comparing compares the fields as they stand, whatever the kinds.
#pragma once

#include <compare>
#include <cstdint>

namespace game {

enum class DateKind : std::uint8_t { Unspecified, Utc, Local };

class DateTime {
 public:
  static constexpr std::int64_t TICKS_PER_SECOND = 10'000'000;
  static constexpr std::int64_t UNIX_EPOCH_TICKS = 621'355'968'000'000'000;  // from the year 1

  constexpr DateTime() = default;
  constexpr DateTime(std::int64_t ticks, DateKind kind) : ticks(ticks), kind(kind) {}
  DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
           DateKind kind = DateKind::Unspecified);

  static DateTime UtcNow();
  static DateTime Now();

  int Year() const;
  int Month() const;
  int Day() const;
  int Hour() const { return static_cast<int>(ticks / (3600 * TICKS_PER_SECOND) % 24); }
  int Minute() const { return static_cast<int>(ticks / (60 * TICKS_PER_SECOND) % 60); }
  int Second() const { return static_cast<int>(ticks / TICKS_PER_SECOND % 60); }
  int Millisecond() const { return static_cast<int>(ticks / (TICKS_PER_SECOND / 1000) % 1000); }
  int Weekday() const { return static_cast<int>((ticks / (86'400 * TICKS_PER_SECOND) + 1) % 7); }  // Sunday is 0

  std::int64_t Ticks() const { return ticks; }
  DateKind Kind() const { return kind; }
  DateTime WithKind(DateKind kind) const { return {ticks, kind}; }
  DateTime AddSeconds(double seconds) const;
  DateTime AddDays(int days) const { return {ticks + days * 86'400 * TICKS_PER_SECOND, kind}; }
  double SecondsSince(DateTime other) const {
    return static_cast<double>(ticks - other.ticks) / static_cast<double>(TICKS_PER_SECOND);
  }

  DateTime ToUtc() const;    // an unspecified date counts as local
  DateTime ToLocal() const;  // an unspecified date counts as UTC

  constexpr bool operator==(const DateTime& other) const { return ticks == other.ticks; }
  constexpr auto operator<=>(const DateTime& other) const { return ticks <=> other.ticks; }

 private:
  std::int64_t ticks = 0;  // 100 ns since the start of the year 1
  DateKind kind = DateKind::Unspecified;
};

// `device_clock` gives the Unix microseconds of the device's clock. Tests put a clock of their own here.
extern std::int64_t (*device_clock)();

constexpr DateTime UnixEpoch{DateTime::UNIX_EPOCH_TICKS, DateKind::Utc};

double ToStamp(DateTime date);      // Unix seconds with fractions
DateTime ToDateTime(double stamp);  // local
DateTime ToDateTimeUTC(double stamp);
bool IsValid(DateTime date);  // after the epoch, which is taken in the date's own zone
inline DateTime Max(DateTime lhs, DateTime rhs) {
  return lhs > rhs ? lhs : rhs;
}

}  // namespace game

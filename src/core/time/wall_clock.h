// WallClock gives the game's calendar time. It begins on the device's clock; once the server's time is known, or can't
// be had, it runs on the device's uptime, which no change of the date moves.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "core/time/date_time.h"

namespace game {

// `device_uptime` gives the seconds since the device started, monotonic through pause and sleep. Tests put a clock of
// their own here.
extern double (*device_uptime)();
// `device_boot_id` differs after every start of the device; it is empty where the system has none.
extern std::string (*device_boot_id)();

class Veltclock {
 public:
  double Uptime() const { return device_uptime(); }
  double TimeStamp() const { return ntpTimeOffset ? *ntpTimeOffset + Uptime() : 0; }
  DateTime Now() const { return ToDateTimeUTC(TimeStamp()); }
  void SetServerStamp(double stamp);
  void ForceNTPOffset(double offset) { ntpTimeOffset = offset; }
  bool IsNTPSynchronized() const { return ntpTimeOffset.has_value(); }

  std::optional<double> ntpTimeOffset;  // from the uptime to Unix time; never cleared once set
};

class WallClock {
 public:
  enum class Mode : std::int32_t { TrustLocalTime, LocalCachedMonotonic, RemoteSyncedMonotonic };
  struct State {
    double last_known_uptime = 0, last_known_offset = 0;
    bool IsValid() const { return last_known_offset != 0; }
  };
  static constexpr const char* STATE_PREF_KEY = "WallClock_State";
  static constexpr const char* BOOT_PREF_KEY = "WallClock_Boot";
  static constexpr const char* SERVER_PREF_KEY = "WallClock_Server";  // the boot in which the server's time was known

  // Sync is told when the request for the server's time has ended: the stamp brought forward by the time since, or
  // none.
  void Sync(std::optional<double> server_stamp);

  double CalcTimeStamp() const;  // Unix seconds
  static double DeviceLocalTime() { return ToStamp(DateTime::UtcNow()); }
  State StateLoad() const;  // of an earlier run since the device started; zeros when there is none
  void StateSave() const;
  bool HasSynchronized() const { return ubtime.IsNTPSynchronized(); }
  bool MayJump() const;  // once the server's time is known
  std::string ToString() const;

  Mode mode = Mode::TrustLocalTime;
  Veltclock ubtime;
};

}  // namespace game

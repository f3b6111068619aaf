/*
 * Keeps calendar time as an offset added to the device's uptime. Sync takes the offset from the
 * server's stamp, else from a saved state, else from the device's clock, and sets the mode by
 * which CalcTimeStamp chooses its source. StateSave keeps uptime, offset and boot id in the
 * preferences. StateLoad accepts them only within the same boot, since an offset means nothing
 * once the uptime has begun again.
 */
#include "core/time/wall_clock.h"

#include <time.h>

#include <cmath>
#include <fstream>
#include <nlohmann/json.hpp>

#include "core/text/format.h"
#include "engine/base/engine_ns.h"
#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/device/preferences.h"

namespace game {
namespace {

double SystemUptime() {
  timespec now{};
  // CLOCK_BOOTTIME also counts while the device sleeps; with a clock that pauses then, the offset
  // would fall behind.
  clock_gettime(CLOCK_BOOTTIME, &now);
  return double(now.tv_sec) + double(now.tv_nsec) / 1e9;
}

std::string SystemBootId() {
  std::string id;
  std::ifstream("/proc/sys/kernel/random/boot_id") >> id;
  return id;
}

std::string DateText(DateTime date) {
  return Format("{0}-{1:00}-{2:00} {3:00}:{4:00}:{5:00}",
                {date.Year(), date.Month(), date.Day(), date.Hour(), date.Minute(), date.Second()});
}

}  // namespace

double (*device_uptime)() = SystemUptime;
std::string (*device_boot_id)() = SystemBootId;

void Veltclock::SetServerStamp(double stamp) {
  Report(LogKind::Info, "Remote time: " + DateText(ToDateTimeUTC(stamp)));
  // A stamp of 1000000 at uptime 400 gives the offset 999600; at uptime 460 TimeStamp then answers
  // 1000060.
  ntpTimeOffset = stamp - Uptime();
}

void WallClock::Sync(std::optional<double> server_stamp) {
  if (server_stamp) {
    ubtime.SetServerStamp(*server_stamp);
    mode = Mode::RemoteSyncedMonotonic;
    return;
  }
  const State saved = StateLoad();
  if (saved.IsValid())
    ubtime.ForceNTPOffset(saved.last_known_offset);
  else
    ubtime.SetServerStamp(DeviceLocalTime());
  mode = Mode::LocalCachedMonotonic;
}

double WallClock::CalcTimeStamp() const {
  switch (mode) {
    case Mode::TrustLocalTime: return DeviceLocalTime();
    case Mode::LocalCachedMonotonic:
    case Mode::RemoteSyncedMonotonic: return ubtime.TimeStamp();
  }
  throw Error("the wall clock has no such mode: " + std::to_string(int(mode)));
}

WallClock::State WallClock::StateLoad() const {
  if (Preferences::Get().GetString(BOOT_PREF_KEY) != device_boot_id()) return {};
  // With exceptions off, broken or empty text gives a discarded value, which the next line turns
  // away as no object.
  const auto json = nlohmann::json::parse(Preferences::Get().GetString(STATE_PREF_KEY), nullptr, false);
  if (!json.is_object()) return {};
  const auto number = [&](const char* key) {
    return json.contains(key) && json[key].is_number() ? json[key].get<double>() : 0;
  };
  const State saved{number("last_known_uptime"), number("last_known_offset")};
  // A saved uptime ahead of the present one shows a restart even where the boot id is empty and so
  // compares equal.
  return saved.last_known_uptime > ubtime.Uptime() ? State{} : saved;  // the device has started anew since
}

void WallClock::StateSave() const {
  if (!HasSynchronized()) return;
  const nlohmann::ordered_json json{{"last_known_uptime", engine::ToUint(ubtime.Uptime())},
                                    {"last_known_offset", engine::ToUint(*ubtime.ntpTimeOffset)}};
  Preferences::Get().SetString(STATE_PREF_KEY, json.dump());
  Preferences::Get().SetString(BOOT_PREF_KEY, device_boot_id());
  // A cached run leaves this mark as it was, so an offset handed on from a synced run still counts
  // as the server's.
  if (mode == Mode::RemoteSyncedMonotonic) Preferences::Get().SetString(SERVER_PREF_KEY, device_boot_id());
}

// A device's clock is right when it agrees with what an earlier run knew from the server. What a run without a
// connection has kept was taken from that same clock.
bool WallClock::MayJump() const {
  constexpr double SECONDS_THAT_MATTER = 60;
  if (mode != Mode::TrustLocalTime) return false;
  const State saved = StateLoad();
  const bool is_from_server = Preferences::Get().GetString(SERVER_PREF_KEY) == device_boot_id();
  const double known_time = saved.last_known_offset + ubtime.Uptime();
  return !saved.IsValid() || !is_from_server || std::abs(known_time - DeviceLocalTime()) > SECONDS_THAT_MATTER;
}

std::string WallClock::ToString() const {
  constexpr const char* MODES[] = {"TrustLocalTime", "LocalCachedMonotonic", "RemoteSyncedMonotonic"};
  // This throws on an unknown mode before MODES, which follows the enum's order, is indexed with
  // it.
  const double stamp = CalcTimeStamp();
  std::string text = Format("{0}, Mode: {1}, Date: {2},\nStamp: {3},\nDevice uptime: {4},\nUptime offset: ",
                            {"WallClock", MODES[int(mode)], DateText(ToDateTime(stamp)), stamp, ubtime.Uptime()});
  if (ubtime.ntpTimeOffset) text += Format("{0}", {*ubtime.ntpTimeOffset});
  return text;
}

}  // namespace game

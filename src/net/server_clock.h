// ServerClock knows what time it is at the servers: as of their last answer, plus what has passed on the device since.
// While the device's clock stands before that answer, because it was set back, no time has passed. A hub keeps its
// clock on the device, with what else it last heard of the servers.
//
// One of many servers may have a wrong clock. An answer that doesn't fit the one before counts as soon as the next one
// agrees with it. Until then the earlier time holds, so that nothing ends too soon.
#pragma once

#include <algorithm>
#include <cstdint>

namespace game {

class ServerClock {
 public:
  void Set(std::uint32_t server_now, std::uint32_t local_now) {
    const Answer latest{server_now, local_now};
    const bool is_believed = !known.IsSet() || known.AgreesWith(latest) || doubted.AgreesWith(latest);
    (is_believed ? known : doubted) = latest;
    if (is_believed) doubted = {};
  }

  std::uint32_t Now(std::uint32_t local_now) const {
    const std::uint32_t now = known.Now(local_now);
    return IsInDoubt() ? std::min(now, doubted.Now(local_now)) : now;
  }
  bool IsInDoubt() const { return doubted.IsSet(); }

  // SecondsTo counts until a moment of the servers' time; 0 once it has passed.
  std::uint32_t SecondsTo(std::uint32_t server_stamp, std::uint32_t local_now) const {
    const std::uint32_t now = Now(local_now);
    return server_stamp > now ? server_stamp - now : 0;
  }

  // HasReached tells whether the servers' last answer came at that moment of their time, or later. Now may be ahead of
  // them: whoever sets the device's clock moves it, too.
  bool HasReached(std::uint32_t server_stamp) const { return known.server_stamp >= server_stamp; }

  // Save takes any record with the two stamps.
  template <class Cache>
  void Save(Cache& cache) const {
    cache.last_server_sync_stamp = known.server_stamp;
    cache.last_local_sync_stamp = known.local_stamp;
  }
  template <class Cache>
  void Load(const Cache& cache) {
    known = {cache.last_server_sync_stamp, cache.last_local_sync_stamp};
    doubted = {};
  }

 private:
  // Answer is the same moment on both clocks.
  struct Answer {
    bool IsSet() const { return server_stamp != 0; }
    std::uint32_t Now(std::uint32_t local_now) const {
      return server_stamp + (local_now > local_stamp ? local_now - local_stamp : 0);
    }
    bool AgreesWith(const Answer& later) const {
      constexpr std::int64_t ONE_HOUR = 3600;
      const std::int64_t difference = std::int64_t{Now(later.local_stamp)} - later.server_stamp;
      return IsSet() && -ONE_HOUR < difference && difference < ONE_HOUR;
    }

    std::uint32_t server_stamp = 0, local_stamp = 0;
  };

  Answer known, doubted;
};

}  // namespace game

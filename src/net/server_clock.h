// ServerClock knows what time it is at the servers: as of their last answer, plus what has passed on the device since.
// While the device's clock stands before that answer, because it was set back, no time has passed. A hub keeps its
// clock on the device, with what else it last heard of the servers.
#pragma once

#include <cstdint>

namespace game {

class ServerClock {
 public:
  void Set(std::uint32_t server_now, std::uint32_t local_now) {
    last_server_sync_stamp = server_now;
    last_local_sync_stamp = local_now;
  }

  std::uint32_t Now(std::uint32_t local_now) const {
    return last_server_sync_stamp + (local_now > last_local_sync_stamp ? local_now - last_local_sync_stamp : 0);
  }

  // SecondsTo counts until a moment of the servers' time; 0 once it has passed.
  std::uint32_t SecondsTo(std::uint32_t server_stamp, std::uint32_t local_now) const {
    const std::uint32_t now = Now(local_now);
    return server_stamp > now ? server_stamp - now : 0;
  }

  // HasReached tells whether the servers' last answer came at that moment of their time, or later. Now may be ahead of
  // them: whoever sets the device's clock moves it, too.
  bool HasReached(std::uint32_t server_stamp) const { return last_server_sync_stamp >= server_stamp; }

  // Save takes any record with the two stamps.
  template <class Cache>
  void Save(Cache& cache) const {
    cache.last_server_sync_stamp = last_server_sync_stamp;
    cache.last_local_sync_stamp = last_local_sync_stamp;
  }
  template <class Cache>
  void Load(const Cache& cache) {
    Set(cache.last_server_sync_stamp, cache.last_local_sync_stamp);
  }

 private:
  std::uint32_t last_server_sync_stamp = 0, last_local_sync_stamp = 0;  // the same moment on both clocks
};

}  // namespace game

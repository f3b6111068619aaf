// Asking a service whether it has a video is slow, so a "no" is believed for a while. A "yes" never is.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <utility>

#include "core/time/time_utils.h"

namespace game {

class AdAvailabilityPollingCache {
 public:
  using Poll = std::function<bool(const std::string& sdk_placement)>;

  AdAvailabilityPollingCache(Poll poll, double ttl_sec)
      : CheckAvailable(std::move(poll)), availability_polling_interval(ttl_sec) {}

  bool IsAdAvailable(const std::string& sdk_placement);
  void ClearCache() { last_availability_check.clear(); }

 private:
  const Poll CheckAvailable;
  std::map<std::string, bool> last_availability_check;
  TimeIntervalFlag availability_polling_interval;
};

}  // namespace game

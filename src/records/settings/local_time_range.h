// Begin and end of a daily window of local time, from the start of the day.
#pragma once

#include <chrono>

#include "records/settings/notifications.h"

namespace game {

inline std::chrono::minutes Since(const ConfLocalTimeRange& range) {
  return std::chrono::hours(range.since_h) + std::chrono::minutes(range.since_m);
}
inline std::chrono::minutes Until(const ConfLocalTimeRange& range) {
  return std::chrono::hours(range.until_h) + std::chrono::minutes(range.until_m);
}

}  // namespace game

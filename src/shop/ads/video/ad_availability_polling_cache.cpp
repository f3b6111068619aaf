#include "shop/ads/video/ad_availability_polling_cache.h"

#include "engine/base/engine_ns.h"
#include "engine/scene/scene.h"

namespace game {

// IsAdAvailable lets all answers expire together: else a placement that is asked for every frame would use up every
// interval, and the others would keep their "no" for ever.
bool AdAvailabilityPollingCache::IsAdAvailable(const std::string& sdk_placement) {
  if (availability_polling_interval.Passed(Scenes::Get().clock.real_time)) ClearCache();
  const auto last = last_availability_check.find(sdk_placement);
  if (last != last_availability_check.end() && !last->second) return false;
  return last_availability_check[sdk_placement] = CheckAvailable(sdk_placement);
}

}  // namespace game

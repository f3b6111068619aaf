/*
 * Looks up the limits for background loading in a table by priority and keeps the result as the
 * current ones.
 */
#include "assets/asset_loading_performance.h"

#include <algorithm>

#include "engine/device/preferences.h"

namespace game {
namespace {

using Performance = AssetLoadingPerformance;
constexpr Performance::Spec specs[] = {
    {Performance::Priority::Default, Performance::ThreadPriority::BelowNormal, 2},
    {Performance::Priority::Elevated, Performance::ThreadPriority::Normal, 8},
    {Performance::Priority::Highest, Performance::ThreadPriority::High, 30},
};

}  // namespace

AssetLoadingPerformance::Spec AssetLoadingPerformance::current = specs[0];

void AssetLoadingPerformance::SetPriority(Priority priority) {
  const Spec* found = std::ranges::find(specs, priority, &Spec::name);
  // A stored preference may hold a number that has no row, such as 7; the zeroed Spec then means
  // Default, Low and 0 ms.
  current = found == std::end(specs) ? Spec{} : *found;
}

AssetLoadingPerformance::Priority AssetLoadingPerformance::background_loading_priority() {
  return Priority(Preferences::Get().GetInt("WorldSceneContext_background_loading_priority", int(Priority::Highest)));
}

}  // namespace game

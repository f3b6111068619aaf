/*
 * Counts distinct activities by type and id; while enabled is false, nothing is counted or
 * limited.
 */
#include "world/idle/activities/competitive_activities_limiter.h"

#include <algorithm>

namespace game {

bool CompetitiveActivitiesLimiter::Considered(const ICompetitiveActivity& activity) const {
  const Identity identity{activity.GetActivityType(), activity.GetActivityId()};
  return enabled && std::ranges::find(activities, identity) != activities.end();
}

void CompetitiveActivitiesLimiter::Consider(const ICompetitiveActivity& activity) {
  if (enabled && !Considered(activity)) activities.emplace_back(activity.GetActivityType(), activity.GetActivityId());
}

bool CompetitiveActivitiesLimiter::IsLimited(const ICompetitiveActivity& activity) const {
  // With a limit of 2 and two counted, a third is limited, while those two still pass.
  return enabled && activities.size() >= limit && !Considered(activity);
}

}  // namespace game

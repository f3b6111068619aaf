// CompetitiveActivitiesLimiter caps how many side activities may begin or end between two levels.
#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "world/idle/activities/competitive_activity.h"

namespace game {

class CompetitiveActivitiesLimiter {
 public:
  explicit CompetitiveActivitiesLimiter(std::uint32_t limit) : limit(limit) {}

  bool Considered(const ICompetitiveActivity& activity) const;
  void Consider(const ICompetitiveActivity& activity);
  bool IsLimited(const ICompetitiveActivity& activity) const;  // never one that was counted
  void Reset() { activities.clear(); }

  bool enabled = false;

 private:
  using Identity = std::pair<EnumActivityType, std::uint32_t>;  // an activity may be gone before the count is reset

  const std::uint32_t limit;
  std::vector<Identity> activities;
};

}  // namespace game

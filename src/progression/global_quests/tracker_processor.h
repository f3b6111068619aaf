// A quest's tracking processor says how much more an action counts at this attempt at a level.
#pragma once

#include <cstdint>
#include <memory>

namespace game {

class M3GameSession;
struct ConfGlobalQuestTaskTracker;

class GlobalQuestTaskTrackerProcessor {
 public:
  static std::unique_ptr<GlobalQuestTaskTrackerProcessor> Create(
      const ConfGlobalQuestTaskTracker* conf);  // none: no bonus
  virtual ~GlobalQuestTaskTrackerProcessor() = default;

  // The bonus. One below 0 wraps, as the sums do that it goes into.
  virtual std::uint32_t CalculateM3TrackingAmount(std::uint32_t amount, const M3GameSession& session) const = 0;
};

}  // namespace game

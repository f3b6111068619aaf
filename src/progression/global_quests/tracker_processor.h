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

  // The tracking amount is the bonus. A bonus below 0 wraps, and so do the sums that it is added to.
  virtual std::uint32_t CalculateM3TrackingAmount(std::uint32_t amount, const M3GameSession& session) const = 0;
};

}  // namespace game

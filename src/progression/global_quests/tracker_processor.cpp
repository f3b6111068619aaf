/*
 * Turns an amount counted in a level into the extra that the current attempt earns on top of it.
 * Create chooses between a processor that reads the configuration and one that answers 0, so
 * callers need no branch of their own.
 */
#include "progression/global_quests/tracker_processor.h"

#include "engine/base/numbers.h"
#include "match3/session/quest_progress.h"

namespace game {
namespace {

class DefaultGlobalQuestTaskTrackerProcessor final : public GlobalQuestTaskTrackerProcessor {
 public:
  explicit DefaultGlobalQuestTaskTrackerProcessor(const ConfGlobalQuestTaskTracker& conf) : conf(conf) {}

  std::uint32_t CalculateM3TrackingAmount(std::uint32_t amount, const M3GameSession& session) const override {
    // Only the surplus is returned: a multiplier of 1.5 and an amount of 10 give 15 - 10 = 5.
    const float multiplier = M3Extensions::GetM3ProgressMultiplier(conf, M3Extensions::GetAttempt(session));
    return std::uint32_t(Round(multiplier * float(amount))) - amount;
  }

 private:
  // Held by reference, so the configuration must outlive the processor.
  const ConfGlobalQuestTaskTracker& conf;
};

class MockGlobalQuestTaskTrackerProcessor final : public GlobalQuestTaskTrackerProcessor {
 public:
  std::uint32_t CalculateM3TrackingAmount(std::uint32_t, const M3GameSession&) const override { return 0; }
};

}  // namespace

std::unique_ptr<GlobalQuestTaskTrackerProcessor> GlobalQuestTaskTrackerProcessor::Create(
    const ConfGlobalQuestTaskTracker* conf) {
  if (!conf) return std::make_unique<MockGlobalQuestTaskTrackerProcessor>();
  return std::make_unique<DefaultGlobalQuestTaskTrackerProcessor>(*conf);
}

}  // namespace game

// The numbers by which the statistics sort players, and the labels that the configuration gives their ranges.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "records/analytics/settings_enums.h"

namespace game {

class LevelSequence;
class LevelSequenceManager;
class UserRFM;
struct ConfAnalyticsUserSegmentation;

class UserMetrics {
 public:
  UserMetrics(const LevelSequenceManager& levels, const UserRFM& billing_stats)
      : billing_stats(billing_stats), levels(levels) {}

  // GetValue gives none for what the levels tell, as long as there is no main sequence.
  std::optional<std::int32_t> GetValue(EnumAnalyticsUserMetric metric) const;
  // The sequence is asked for anew each time: the story names it after the save is loaded, and a test may change it.
  LevelSequence* main_playthrough() const;

  const UserRFM& billing_stats;

 private:
  std::int32_t DaysSincePayment() const;

  const LevelSequenceManager& levels;
};

class UserSegmentation {
 public:
  explicit UserSegmentation(const ConfAnalyticsUserSegmentation& conf) : conf(conf) {}

  std::string GetCohortLabel(EnumAnalyticsUserMetric metric, double value) const;  // "default" where none fits

 private:
  const ConfAnalyticsUserSegmentation& conf;
};

}  // namespace game

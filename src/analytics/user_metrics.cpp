/*
 * Turns what is known of a player's payments and levels into whole numbers, and turns such a
 * number into the label of the range it falls in. Payments come from the billing statistics,
 * levels from the main sequence, labels from the configuration.
 */
#include "analytics/user_metrics.h"

#include <algorithm>
#include <cmath>

#include "engine/base/numbers.h"
#include "match3/flow/level_sequence_manager.h"
#include "records/analytics/settings.h"
#include "shop/billing/user_rfm.h"

namespace game {

std::optional<std::int32_t> UserMetrics::GetValue(EnumAnalyticsUserMetric metric) const {
  using enum EnumAnalyticsUserMetric;
  LevelSequence* const main = main_playthrough();
  switch (metric) {
    case LTV: return std::int32_t(billing_stats.GetGrossPaymentsSum());
    case DaySincePayment: return DaysSincePayment();
    case PaymentsCount: return billing_stats.GetTotalPaymentsCount();
    case M3LevelsComplete:
    case M3LevelsComplete_Resources: return main ? std::optional(main->GetCurrentLevelIndex()) : std::nullopt;
    case M3FailedAttempts: return main ? std::optional(std::int32_t(main->GetCurrentLevelAttempt())) : std::nullopt;
    default: return -1;
  }
}

LevelSequence* UserMetrics::main_playthrough() const {
  return levels.FindMainSequence();
}

std::int32_t UserMetrics::DaysSincePayment() const {
  const std::int32_t seconds = billing_stats.GetTimeSinceMostRecentPayment();
  // A started day counts as a whole one: 0 seconds give 0, 86400 give 1 and 86401 give 2.
  return seconds == UserRFM::NO_RECENT_PAYMENTS ? -1 : ToInt(std::ceil(float(seconds) / 86400.f));
}

std::string UserSegmentation::GetCohortLabel(EnumAnalyticsUserMetric metric, double value) const {
  const auto segment = std::ranges::find(conf.segments, metric, &ConfAnalyticsUserSegment::criterion);
  if (segment == conf.segments.end()) return "default";
  // The first fitting cohort wins, and up_to is inclusive. With bounds 0, 10 and -1, the value 10
  // takes the second cohort and -1 the third, as a negative bound takes every value.
  const auto cohort = std::ranges::find_if(segment->cohorts, [value](const ConfAnalyticsUserCohort& one) {
    return one.up_to < 0 || (value >= 0 && value <= one.up_to);
  });
  return cohort == segment->cohorts.end() || cohort->label.empty() ? "default" : cohort->label;
}

}  // namespace game

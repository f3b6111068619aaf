/*
 * Fills the parameter lists of service calls from an event's header and, for a finished level,
 * from its boosters and outcome. A key that is set twice keeps its first place and takes the later
 * value, so the order of calls shapes the report.
 */
#include "analytics/channels/service_parameters.h"

#include "analytics/analytics_extensions.h"
#include "analytics/stats_util.h"

namespace game {

void AddHeaderNumbers(ServiceParameters& parameters, const AnalyticsEvent& event) {
  parameters["ltv_usd"] = event.ltv_usd;
  parameters["day_since_payment"] = event.day_since_payment;
  parameters["m3_levels_complete"] = event.m3_levels_complete;
}

void AddHeaderParameters(ServiceParameters& parameters, const AnalyticsEvent& event) {
  using enum EnumAnalyticsUserMetric;
  AddHeaderNumbers(parameters, event);
  parameters["cohort_ltv_usd"] = StatsUtil::GetCohortLabel(LTV, event.ltv_usd);
  parameters["cohort_day_since_payment"] = StatsUtil::GetCohortLabel(DaySincePayment, event.day_since_payment);
  parameters["cohort_m3_levels_complete"] = StatsUtil::GetCohortLabel(M3LevelsComplete, event.m3_levels_complete);
}

void AddSpentBoosters(ServiceParameters& parameters, const EventM3LevelFinished& event) {
  // Each pair becomes a parameter of its own; the prefix keeps the names of boosters apart from
  // the other keys.
  for (const auto& [name, count] : AnalyticsExtensions::ConvertUsedBoosters(event)) parameters["spent_" + name] = count;
}

void AddLevelOutcome(ServiceParameters& parameters, const EventM3LevelFinished& event) {
  parameters["level_won"] = event.won;
  parameters["level_seed"] = event.seed;
  parameters["level_attempt"] = event.attempt;
  parameters["level_sequence"] = AnalyticsExtensions::LevelSequenceName(event);
  parameters["level_used_boosters"] = AnalyticsExtensions::ConvertUsedBoosters(event).GetBoostersUsedLabel();
  // ServiceValue has no boolean, so these flags go as words; a bare bool would be stored as an
  // integer.
  parameters["level_purchased_turns"] = event.flag_purchased_turns ? "True" : "False";
  parameters["level_used_free_ad_booster"] = event.flag_used_free_ad_booster ? "True" : "False";
}

}  // namespace game

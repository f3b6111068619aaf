/*
 * Each stage pairs an optional count of its reminders with an optional pacing limit that makes the
 * pauses. CurrentPair finds the stage from the limits each time, so no index is stored; IsReady
 * asks that stage whether a reminder may be shown, and ConsiderRemind counts one against it.
 * IsReady looks at the stages alone, so callers ask IsUnlock and IsGameRated separately.
 */
#include "account/rating/rate_game_reminder.h"

#include "match3/flow/level_sequence_manager.h"
#include "records/events/base.h"

namespace game {

RateGameReminder::ReminderLimitsPair::ReminderLimitsPair(const ConfReminderLimitsPair& conf, Limits& limits,
                                                         const Clock& time_getter)
    : limits(limits), time_getter(time_getter), pacing_limit(conf.pacing_limit) {
  if (conf.progress_limit != EnumLimit::none) progress.emplace(limits, conf.progress_limit, time_getter);
}

std::uint32_t RateGameReminder::ReminderLimitsPair::GetRemainingTime() const {
  // A pause begins only when the pacing limit is full, and lasts until that limit expires.
  if (pacing_limit.IsEmpty() || !limits.IsMax(pacing_limit)) return 0;
  return limits.GetSecondsBeforeExpired(pacing_limit, time_getter());
}

void RateGameReminder::ReminderLimitsPair::ConsiderRemind() {
  if (progress) progress->Inc(1);
  if (!pacing_limit.IsEmpty()) limits.IncIfNotMax(pacing_limit, time_getter());
}

RateGameReminder::RateGameReminder(const ConfRateGameReminder& conf, LevelSequenceManager& m3_levels, Limits& limits,
                                   const Clock& time_getter)
    : conf(conf), m3_levels(m3_levels), rated_switch(limits, conf.rated_switch_limit, time_getter) {
  for (const ConfReminderLimitsPair& pair : conf.reminder_limits)
    reminder_limits_pairs.emplace_back(pair, limits, time_getter);
}

std::unique_ptr<RateGameReminder> RateGameReminder::Create(const ConfRateGameReminder& conf,
                                                           LevelSequenceManager& m3_levels, Limits& limits,
                                                           const Clock& time_getter) {
  // The constructor is private, so std::make_unique could not call it.
  return std::unique_ptr<RateGameReminder>(new RateGameReminder(conf, m3_levels, limits, time_getter));
}

bool RateGameReminder::IsUnlock() const {
  return m3_levels.GetCurrentLevelNumber() >= conf.min_level;
}

// Without stages nobody is ever asked.
bool RateGameReminder::IsReady() const {
  if (reminder_limits_pairs.empty()) return false;
  const ReminderLimitsPair& pair = reminder_limits_pairs[CurrentPair()];
  return !pair.IsProgressReached() && !pair.IsCooldownActive();
}

void RateGameReminder::ConsiderRemind() {
  if (!reminder_limits_pairs.empty()) reminder_limits_pairs[CurrentPair()].ConsiderRemind();
}

// A stage lasts until the pause after its last reminder is over.
std::size_t RateGameReminder::CurrentPair() const {
  const auto is_over = [](const ReminderLimitsPair& pair) {
    return pair.IsProgressReached() && !pair.IsCooldownActive();
  };
  // Suppose the first stage allows 2 reminders: after the second it stays current while its pause
  // runs, and then index 1 takes over. The search stops at the last stage, which stays current
  // even when used up. With no stages the result is still 0, so callers must check for an empty
  // list before indexing.
  std::size_t current = 0;
  while (current + 1 < reminder_limits_pairs.size() && is_over(reminder_limits_pairs[current])) ++current;
  return current;
}

}  // namespace game

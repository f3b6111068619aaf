// RateGameReminder says when the player may be asked for a rating: from some level on, in stages that each allow a
// number of reminders with pauses between them, and never after an answer. All that it counts is among the limits.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "progression/inventory/limits.h"

namespace game {

class LevelSequenceManager;
struct ConfRateGameReminder;
struct ConfReminderLimitsPair;

class RateGameReminder {
 public:
  using Clock = std::function<std::uint32_t()>;

  static std::unique_ptr<RateGameReminder> Create(const ConfRateGameReminder& conf, LevelSequenceManager& m3_levels,
                                                  Limits& limits, const Clock& time_getter);

  bool IsUnlock() const;
  bool IsReady() const;
  bool IsGameRated() const { return rated_switch.IsOn(); }
  void ConsiderRemind();  // it was shown, and closed without an answer
  void ConsiderRate() { rated_switch.Set(); }

 private:
  class ReminderLimitsPair {
   public:
    ReminderLimitsPair(const ConfReminderLimitsPair& conf, Limits& limits, const Clock& time_getter);

    bool IsProgressReached() const { return progress && progress->GetAmount() >= progress->GetTotalAmount(); }
    std::uint32_t GetRemainingTime() const;
    bool IsCooldownActive() const { return GetRemainingTime() > 0; }
    void ConsiderRemind();

   private:
    Limits& limits;
    const Clock time_getter;
    std::optional<LimitProgressAdapter> progress;  // none: the stage never ends
    const LimitId pacing_limit;
  };

  RateGameReminder(const ConfRateGameReminder& conf, LevelSequenceManager& m3_levels, Limits& limits,
                   const Clock& time_getter);
  std::size_t CurrentPair() const;

  const ConfRateGameReminder& conf;
  LevelSequenceManager& m3_levels;
  std::vector<ReminderLimitsPair> reminder_limits_pairs;
  LimitSwitchAdapter rated_switch;
};

}  // namespace game

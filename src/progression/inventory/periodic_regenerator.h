// A stock that refills with time, one unit after each period, also while the game is closed. It can be unlimited for a
// while, and a change of it can be held back until it is known whether it counts.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/base/engine_ns.h"

namespace game {

class PeriodicRegenerator {
 public:
  enum class State : std::int32_t { None = 0, Regenerating = 1, Maximum = 2, Unlimited = 3 };

  PeriodicRegenerator(std::uint32_t period, std::int64_t max_value, std::function<std::uint32_t()> GetTimeStamp)
      : def_regen_period(period), def_max_value(max_value), GetTimeStamp(std::move(GetTimeStamp)) {}
  virtual ~PeriodicRegenerator() = default;

  virtual bool Update();  // false: nothing refills

  virtual std::int64_t GetCurrentValue() const = 0;
  State GetState() const;
  bool IsRegenerating() const { return last_regen_stamp != 0 && regen_period() != 0; }
  bool IsUnlimited() const { return unlimited_until_stamp != 0; }
  bool IsMax() const { return GetCurrentValue() >= max_value(); }
  std::int64_t max_value() const { return def_max_value + GetTempMaxValue(); }
  std::int64_t default_max_value() const { return def_max_value; }
  std::uint32_t regen_period() const;
  std::uint32_t SecondsUntilNextRegen() const;

  void Add(std::int64_t diff, bool ignore_clamp = false);
  void Maximize() { Add(max_value()); }
  void TriggerRegeneration(bool force = false);
  void ApplyPastTransactions(std::int64_t diff, std::uint32_t time_stamp);  // as if it had happened then

  void Hold(std::int64_t amount);  // what may have to be paid
  void HoldRenewStamp();
  void HoldCharge();
  void HoldRelease() { hold_amount = 0, hold_stamp = 0; }

  void AddUnlimitedSeconds(std::uint32_t seconds);
  std::uint32_t SecondsLeftUnlimited() const;
  void HoldUnlimitedSeconds(std::uint32_t seconds) { hold_unlimited_seconds = seconds; }  // granted, but not yet shown
  void HoldUnlimitedSecondsRelease() { hold_unlimited_seconds = 0; }

  std::uint32_t last_regen_stamp = 0;  // from which the next unit is counted; 0: nothing refills
  std::int64_t hold_amount = 0;        // the change that waits
  std::uint32_t hold_stamp = 0;
  std::uint32_t unlimited_until_stamp = 0;

 protected:
  virtual void OnNewValue(std::int64_t value) = 0;
  virtual std::int64_t GetTempMaxValue() const { return 0; }
  virtual std::uint32_t GetOverrideRegenPeriodValue() const { return 0; }  // 0: the usual one

  const std::uint32_t def_regen_period;  // seconds
  const std::int64_t def_max_value;
  const std::function<std::uint32_t()> GetTimeStamp;

 private:
  void UpdateUnlimited();

  std::uint32_t hold_unlimited_seconds = 0;
};

}  // namespace game

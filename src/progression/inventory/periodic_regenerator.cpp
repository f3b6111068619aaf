#include "progression/inventory/periodic_regenerator.h"

#include <algorithm>

namespace game {

std::uint32_t PeriodicRegenerator::regen_period() const {
  const std::uint32_t instead = GetOverrideRegenPeriodValue();
  return instead != 0 ? instead : def_regen_period;
}

PeriodicRegenerator::State PeriodicRegenerator::GetState() const {
  if (IsUnlimited()) return State::Unlimited;
  if (IsMax()) return State::Maximum;
  return IsRegenerating() ? State::Regenerating : State::None;
}

// Seconds that are not yet shown count as well: else what was just granted would end the unlimited time at once.
void PeriodicRegenerator::UpdateUnlimited() {
  if (!IsMax()) Maximize();
  last_regen_stamp = 0;
  if (GetTimeStamp() >= unlimited_until_stamp) unlimited_until_stamp = 0;
}

bool PeriodicRegenerator::Update() {
  if (IsUnlimited()) {
    UpdateUnlimited();
    return false;
  }
  if (!IsRegenerating()) return false;
  const std::uint32_t period = regen_period(), elapsed = GetTimeStamp() - last_regen_stamp, steps = elapsed / period;
  const std::int64_t max = max_value(), before = GetCurrentValue();
  const std::int64_t value = std::max(before, std::min(before + steps, max));  // gifts may have raised it above that
  last_regen_stamp = value < max ? last_regen_stamp + period * steps : 0;
  if (elapsed >= period) OnNewValue(value);
  return true;
}

std::uint32_t PeriodicRegenerator::SecondsUntilNextRegen() const {
  return IsRegenerating() ? last_regen_stamp + regen_period() - GetTimeStamp() : 0;
}

// Gifts may have raised the stock above its maximum. What comes or is paid then leaves the rest as it is.
void PeriodicRegenerator::Add(std::int64_t diff, bool ignore_clamp) {
  if (diff == 0) return;
  const std::int64_t max = max_value(), before = GetCurrentValue();
  std::int64_t value = std::max<std::int64_t>(before + diff, 0);
  if (!ignore_clamp && diff > 0) value = std::min(value, std::max(max, before));
  if (value >= max) last_regen_stamp = 0;
  OnNewValue(value);
}

void PeriodicRegenerator::TriggerRegeneration(bool force) {
  if (force || !IsRegenerating()) last_regen_stamp = GetTimeStamp();
}

void PeriodicRegenerator::ApplyPastTransactions(std::int64_t diff, std::uint32_t time_stamp) {
  Add(diff);
  if (!IsRegenerating() && !IsMax()) last_regen_stamp = time_stamp;
  Update();
}

void PeriodicRegenerator::Hold(std::int64_t amount) {
  hold_amount = -amount;
  hold_stamp = GetTimeStamp();
}

void PeriodicRegenerator::HoldRenewStamp() {
  if (hold_stamp != 0) hold_stamp = GetTimeStamp();
}

void PeriodicRegenerator::HoldCharge() {
  if (hold_amount != 0 && hold_stamp != 0) ApplyPastTransactions(hold_amount, hold_stamp);
  HoldRelease();
}

void PeriodicRegenerator::AddUnlimitedSeconds(std::uint32_t seconds) {
  if (unlimited_until_stamp > GetTimeStamp()) {  // those that ran out in a level stand there until it is over
    unlimited_until_stamp += seconds;
  } else {
    Maximize();
    unlimited_until_stamp = GetTimeStamp() + seconds;
  }
}

std::uint32_t PeriodicRegenerator::SecondsLeftUnlimited() const {
  return std::uint32_t(
      std::max<std::int64_t>(std::int64_t{unlimited_until_stamp} - hold_unlimited_seconds - GetTimeStamp(), 0));
}

}  // namespace game

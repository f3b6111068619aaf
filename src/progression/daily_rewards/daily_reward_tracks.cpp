/*
 * Decides when a day of a track is unlocked, skipped or started over, and hands out what is
 * claimed. A check-in begins a new round where one is needed, then unlocks what is due: by the
 * time since last_action_time, or for the month by a counter in the inventory. A reset in the base
 * calls back into ClaimAll and Init, so neither may start a reset itself. Claims go through
 * GrantDays, which wraps them in an analytics event.
 */
#include "progression/daily_rewards/daily_reward_tracks.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "engine/base/random.h"
#include "match3/flow/level_sequence_manager.h"
#include "progression/inventory/inventory.h"
#include "records/events/rewards.h"
#include "records/progression/rewards.h"
#include "save/configs.h"
#include "script/runtime/conditions.h"

namespace game {
namespace {

constexpr std::int64_t MOST_DAYS = 365;  // of one golden tree; a faulty save may hold coins for any number

// DrawVariant returns an empty variant when there is none to draw.
template <class Variant>
const Variant& DrawVariant(const std::vector<Variant>& variants) {
  // Being static, it outlives the call, so the returned reference stays valid.
  static const Variant NOTHING;
  if (variants.empty()) return NOTHING;
  return variants.at(std::size_t(Random::Shared().Range(0, std::int32_t(variants.size()))));
}

template <class RewardEvent>
void GrantDays(IInventory& inventory, const SettledItems& claimed, std::int32_t day_id) {
  if (claimed.empty()) return;
  auto event = GameAnalytics::MakeEvent<RewardEvent>();
  event.day_id = std::uint32_t(day_id);
  GameAnalytics::EventBegin(event);
  inventory.Add(claimed);
  GameAnalytics::EventCommit();
}

}  // namespace

EnterRewards::EnterRewards(AutoIncrementIdFactory& ids, const ConfDailyRewards& conf, Configs& configs,
                           LevelSequenceManager& levels, IInventory& inventory)
    : DailyRewardsBase(ids, conf, configs, inventory), level_sequence_manager(levels) {}

void EnterRewards::Init() {
  list.clear();
  const ConfDailyRewardVariant& variant = DrawVariant(conf.variants);
  for (std::size_t day = 0; day < variant.days.size(); ++day) AddDay(day, variant.days[day].rewards);
}

bool EnterRewards::HaveUnlockedRewards(std::uint32_t time) {
  // The order matters: below the unlock level the base is not called, so no check-in happens and
  // no day is unlocked.
  return AreGiven() && DailyRewardsBase::HaveUnlockedRewards(time);
}

bool EnterRewards::AreGiven() const {
  const std::int64_t level_index = level_sequence_manager.GetMainSequence()->GetCurrentLevelIndex();
  return level_index >= conf.unlock_level_index && !conf.variants.empty();
}

void EnterRewards::CheckIn(std::uint32_t time) {
  const std::uint32_t previous = last_action_time;
  if (time < previous) return FixTimeTravel(time);
  if (NeedReset(time)) ResetRewards(time);
  if (days.empty()) return;
  if (time - previous >= GetUnlockPeriod() || days.at(0).state == EnumDailyRewardState::LOCKED) UnlockNextReward(time);
}

// The new calendar begins a period from now, so setting the clock back gains nothing.
void EnterRewards::FixTimeTravel(std::uint32_t time) {
  // With a period of 10 and the last action at 100, a clock at 95 changes nothing, while one at 50
  // starts a calendar stamped 60, whose first day unlocks from 60 on.
  if (last_action_time - time > GetUnlockPeriod()) ResetRewards(time + GetUnlockPeriod());
}

bool EnterRewards::NeedReset(std::uint32_t time) const {
  if (days.empty() || InvalidDaysRewardCount()) return true;
  const std::uint32_t elapsed = time - last_action_time;
  if (HasMissedDays(elapsed)) return true;
  // A finished calendar waits a full period after its last unlock; a reset right after the claim
  // would unlock the new first day on the same visit.
  return elapsed >= GetUnlockPeriod() && days.back().state == EnumDailyRewardState::CLAIMED;
}

// A day has no certain number of items if some depend on the player, or lie in a box.
bool EnterRewards::InvalidDaysRewardCount() const {
  const auto is_certain = [this](const ItemAmount& item) {
    return VEXAExtensions::IsEmpty(item.condition) && !configs.Find<ProtoBoosterBox>(item.proto_id);
  };
  const auto is_alike = [&](const Day& day, const ConfDailyReward& model) {
    // AddDay stores at least one row, hence the 1 for an empty day. A day whose model has an
    // uncertain item fits with whatever number of rows it has.
    return day.data_link.size() == std::max<std::size_t>(model.rewards.size(), 1) ||
           !std::ranges::all_of(model.rewards, is_certain);
  };
  return std::ranges::none_of(conf.variants, [&](const ConfDailyRewardVariant& variant) {
    return std::ranges::equal(days, variant.days, is_alike);
  });
}

void EnterRewards::ClaimAll(std::uint32_t time) {
  // Read before claiming: afterwards no day is unlocked, and the id would be 0 instead of, say, 1
  // for the first day.
  const std::int32_t day_id = GetStatsDayIdentifier();
  GrantDays<EventDailyReward>(inventory, ClaimAllUnlocked(time), day_id);
}

void GoldenTreeRewards::Init() {
  list.clear();
  configs.Foreach<ProtoGoldenTreeCoin>([this](const ProtoGoldenTreeCoin& coin) {
    const ItemAmount fruit = IInventory::MakeItem(coin.daily_reward.proto_id, coin.daily_reward.amount);
    const std::int64_t coins = inventory.GetTotalAmount(coin.id);
    const std::int64_t planted = std::clamp<std::int64_t>(coins, 0, MOST_DAYS);
    // The row count serves as the next day's number, which relies on a fruit making one row. With
    // 400 coins, 365 days are planted and 35 coins stay.
    for (std::int64_t i = 0; i < planted; ++i) AddDay(list.size(), {fruit});
    inventory.SetTotalAmount(coin.id, std::max<std::int64_t>(coins - planted, 0));  // the next tree's
  });
}

std::int64_t GoldenTreeRewards::GetDaysLeft() const {
  std::int64_t days_left = GetLockedCount();
  configs.Foreach<ProtoGoldenTreeCoin>(
      [&](const ProtoGoldenTreeCoin& coin) { days_left += inventory.GetTotalAmount(coin.id); });
  return days_left;
}

// The days are paid for, so a clock that was ahead holds none of them back: the next one comes a period from now.
void GoldenTreeRewards::FollowTheClockBack(std::uint32_t time) {
  for (Day& day : days) {
    // SkipRewards stamps the skip in unlocked_time, so a stamp later than now marks a day lost to
    // the wrong clock. This must be tested before the stamps are cut down to now.
    if (day.state == EnumDailyRewardState::SKIPED && day.unlocked_time > time) day.state = EnumDailyRewardState::LOCKED;
    for (std::uint32_t* stamp : {&day.create_time, &day.unlocked_time, &day.claimed_time})
      *stamp = std::min(*stamp, time);
  }
  last_action_time = time;
}

void GoldenTreeRewards::CheckIn(std::uint32_t time) {
  if (time < last_action_time) FollowTheClockBack(time);
  if (NeedReset(time)) ResetRewards(time);
  if (days.empty()) return;
  if (days.front().GetLastTime() == 0) LockAllDays(time);  // planted while loading: no day has been missed yet
  const std::uint32_t elapsed = time - last_action_time;
  // elapsed is passed by value, so the unlock below still sees the full time.
  SkipRewards(elapsed, time);
  if (elapsed >= GetUnlockPeriod() || days.front().state == EnumDailyRewardState::LOCKED) UnlockNextReward(time);
}

bool GoldenTreeRewards::NeedReset(std::uint32_t time) const {
  if (DailyRewardsBase::NeedReset(time)) return true;
  return days.back().state == EnumDailyRewardState::SKIPED && GetLastUnlockDayId() < 0;
}

void GoldenTreeRewards::SkipRewards(std::uint32_t elapsed, std::uint32_t time) {
  for (Day& day : days) {
    // A skipped day uses up one reset period. With an unlock period of 10, a reset period of 20
    // and 50 elapsed, two days are skipped (at 50 and 30) and the remaining 10 skips no more.
    if (!HasMissedDays(elapsed)) return;
    if (day.state != EnumDailyRewardState::LOCKED) continue;
    day.state = EnumDailyRewardState::SKIPED;
    day.unlocked_time = time;
    elapsed -= conf.daily_reset_period_sec;
  }
}

void GoldenTreeRewards::ClaimAll(std::uint32_t time) {
  const std::int32_t day_id = GetStatsDayIdentifier();
  GrantDays<EventGoldenTreeReward>(inventory, ClaimAllUnlocked(time), day_id);
}

void MonthlyRewards::Init() {
  // The counter restarts with the milestones; left at 30, it would at once unlock the new ones up
  // to day 30.
  inventory.SetTotalAmount(conf.monthly_rewards.day_stock, 0);
  list.clear();
  const auto& milestones = conf.monthly_rewards.milestones;
  for (std::size_t i = 0; i < milestones.size(); ++i)
    AddDay(i, DrawVariant(milestones[i].variants).rewards, milestones[i].day);
}

std::int64_t MonthlyRewards::GetDaysCount() const {
  return inventory.GetTotalAmount(conf.monthly_rewards.day_stock);
}

void MonthlyRewards::CheckIn(std::uint32_t time) {
  if (NeedReset(time)) ResetRewards(time);
  for (Day& milestone : days)
    if (milestone.state == EnumDailyRewardState::LOCKED && milestone.unlock_value <= GetDaysCount())
      Unlock(milestone, time);
}

std::int32_t MonthlyRewards::GetStatsDayIdentifier() const {
  const std::int32_t last = GetLastUnlockDayId();
  // Reports the milestone's day, such as 14, and not its place in the row.
  return last < 0 ? -1 : std::int32_t(days[std::size_t(last)].unlock_value);
}

void MonthlyRewards::ClaimAll(std::uint32_t time) {
  const std::int32_t day_id = GetStatsDayIdentifier();
  GrantDays<EventMonthlyReward>(inventory, ClaimAllUnlocked(time), day_id);
}

}  // namespace game

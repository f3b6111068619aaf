/*
 * Keeps one track's days in two forms: rows as the save holds them, and days built from them that
 * the rules work on. Load takes the track's rows from the shared table, or has Init make new ones,
 * and Refresh turns them into days. State changes touch the days alone until Save copies them back
 * into the rows. A day's data_link holds positions in the list, so the list must not change
 * without a Refresh.
 */
#include "progression/daily_rewards/daily_rewards_base.h"

#include <algorithm>

#include "progression/inventory/inventory.h"
#include "records/progression/rewards.h"
#include "records/save/state.h"
#include "save/auto_increment_id_factory.h"
#include "save/configs.h"

namespace game {
namespace {

constexpr std::uint32_t DAY = 24 * 60 * 60;

}  // namespace

std::uint32_t DailyRewardsBase::Day::GetLastTime() const {
  return std::max({create_time, unlocked_time, claimed_time});
}

bool DailyRewardsBase::HaveUnlockedRewards(std::uint32_t time) {
  CheckIn(time);
  return GetLastUnlockDayId() >= 0;
}

std::uint32_t DailyRewardsBase::GetNextDayRewardTimeLeft(std::uint32_t time) const {
  // With the last action at 1000 and a period of 10, time 1004 gives 6 and time 1020 gives 0; the
  // comparison keeps the unsigned subtraction from wrapping.
  const std::uint32_t next = last_action_time + GetUnlockPeriod();
  return next > time ? next - time : 0;
}

std::uint32_t DailyRewardsBase::GetUnlockPeriod() const {
  return conf.daily_unlock_period_sec != 0 ? conf.daily_unlock_period_sec : DAY;
}

// HasMissedDays is never true without a reset period. No day is missed before it is due.
bool DailyRewardsBase::HasMissedDays(std::uint32_t elapsed) const {
  // With a reset period of 20 and an unlock period of 10, 20 elapsed seconds are still in time and
  // 21 are not.
  return conf.daily_reset_period_sec != 0 && elapsed > std::max(conf.daily_reset_period_sec, GetUnlockPeriod());
}

SettledItems DailyRewardsBase::GetAllUnlocked() const {
  SettledItems rewards;
  for (const Day& day : days)
    if (day.state == EnumDailyRewardState::UNLOCKED) rewards.insert(rewards.end(), day.items.begin(), day.items.end());
  return rewards;
}

std::int32_t DailyRewardsBase::GetLockedCount() const {
  return std::int32_t(std::ranges::count(days, EnumDailyRewardState::LOCKED, &Day::state));
}

std::int32_t DailyRewardsBase::GetLastUnlockDayId() const {
  const auto last = std::ranges::find(days.rbegin(), days.rend(), EnumDailyRewardState::UNLOCKED, &Day::state);
  return last == days.rend() ? -1 : last->index;
}

bool DailyRewardsBase::NeedReset(std::uint32_t) const {
  return days.empty() || days.back().state == EnumDailyRewardState::CLAIMED;
}

void DailyRewardsBase::ResetRewards(std::uint32_t time) {
  // The old days must be claimed before Init replaces the rows. LockAllDays comes last because
  // Refresh can raise last_action_time but not lower it.
  ClaimAll(time);
  Init();
  Refresh();
  LockAllDays(time);
}

void DailyRewardsBase::LockAllDays(std::uint32_t time) {
  for (Day& day : days) {
    day.state = EnumDailyRewardState::LOCKED;
    day.create_time = time;
    day.unlocked_time = day.claimed_time = 0;
  }
  last_action_time = time;
}

void DailyRewardsBase::UnlockNextReward(std::uint32_t time) {
  const auto next = std::ranges::find(days, EnumDailyRewardState::LOCKED, &Day::state);
  if (next != days.end()) Unlock(*next, time);
}

void DailyRewardsBase::Unlock(Day& day, std::uint32_t time) {
  day.state = EnumDailyRewardState::UNLOCKED;
  day.unlocked_time = last_action_time = time;
}

SettledItems DailyRewardsBase::ClaimAllUnlocked(std::uint32_t time) {
  // Collected first, since GetAllUnlocked goes by the state that the loop changes. Adding the
  // items to the inventory is left to the caller.
  SettledItems rewards = GetAllUnlocked();
  for (Day& day : days) {
    if (day.state != EnumDailyRewardState::UNLOCKED) continue;
    day.state = EnumDailyRewardState::CLAIMED;
    day.claimed_time = time;
  }
  return rewards;
}

// A day that gives nothing has a row without an item, or else the save would lack the day.
void DailyRewardsBase::AddDay(std::size_t day_index, const std::vector<ItemAmount>& its_rewards,
                              std::uint32_t unlock_value) {
  const SettledItems rewards = Inventory::OpenBoosterBoxIfExists(its_rewards, configs);
  // Three items make three rows with the same day_id, and none makes one row whose proto_id keeps
  // its default.
  for (std::size_t i = 0; i < std::max<std::size_t>(rewards.size(), 1); ++i) {
    DataDailyReward& row = list.emplace_back();
    row.id = ids.NextId();
    row.day_id = std::uint32_t(day_index);
    row.state = std::uint32_t(EnumDailyRewardState::LOCKED);
    if (!rewards.empty()) {
      row.proto_id = rewards[i].proto_id;
      row.amount = rewards[i].amount;
    }
    row.type = std::uint32_t(Type());
    row.unlock_value = unlock_value;
  }
}

void DailyRewardsBase::Load(const DataGame& state) {
  list.clear();
  for (const DataDailyReward& row : state.daily_rewards)
    if (row.type == std::uint32_t(Type())) list.push_back(row);
  // Init of the golden tree takes coins from the inventory, so the inventory must hold its loaded
  // amounts by now.
  if (list.empty() || IncorectDayIds()) Init();
  Refresh();
}

bool DailyRewardsBase::IncorectDayIds() {
  // Refresh relies on this sort, as it sizes the days by the last row. Ids 0, 0, 1 pass; 0, 0, 2
  // fail, because after 0 the highest id allowed is 1.
  std::ranges::stable_sort(list, {}, &DataDailyReward::day_id);
  std::uint32_t next_day = 0;
  for (const DataDailyReward& row : list) {
    if (row.day_id > next_day) return true;
    next_day = row.day_id + 1;
  }
  return false;
}

// An update may have removed what a day was to give.
void DailyRewardsBase::Refresh() {
  days.assign(list.empty() ? 0 : list.back().day_id + 1, Day());
  for (std::size_t at = 0; at < list.size(); ++at) {
    const DataDailyReward& row = list[at];
    Day& day = days[row.day_id];
    day.index = std::int32_t(row.day_id);
    if (configs.Find<ConfBase>(row.proto_id)) day.items.push_back(IInventory::MakeItem(row.proto_id, row.amount));
    day.state = EnumDailyRewardState(row.state);
    day.create_time = row.create_time;
    day.unlocked_time = row.unlocked_time;
    day.claimed_time = row.claimed_time;
    day.unlock_value = row.unlock_value;
    // Linked even when the item was not found: the row still gets the day's state at saving and
    // counts in its shape.
    day.data_link.push_back(at);
    last_action_time = std::max(last_action_time, day.GetLastTime());
  }
}

void DailyRewardsBase::Save(DataGame& state) {
  UpdateData();
  // Appends, because the tracks share this table; the caller must clear out the old rows first, or
  // they would double.
  state.daily_rewards.insert(state.daily_rewards.end(), list.begin(), list.end());
}

void DailyRewardsBase::UpdateData() {
  for (const Day& day : days) {
    for (const std::size_t at : day.data_link) {
      DataDailyReward& row = list[at];
      row.state = std::uint32_t(day.state);
      row.create_time = day.create_time;
      row.unlocked_time = day.unlocked_time;
      row.claimed_time = day.claimed_time;
      row.unlock_value = day.unlock_value;
    }
  }
}

}  // namespace game

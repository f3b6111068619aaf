#include "progression/rewards/absence_rewards.h"

#include <algorithm>
#include <utility>

#include "analytics/game_analytics.h"
#include "core/text/format.h"
#include "core/time/date_time.h"
#include "progression/inventory/inventory.h"
#include "records/progression/rewards.h"

namespace game {
namespace {

// No seconds have passed when the clock was set back.
std::uint32_t SecondsPassed(std::uint32_t since, std::uint32_t now) {
  return now > since ? now - since : 0;
}

std::string TimeSpanText(std::uint32_t seconds) {
  const std::string time = Format("{0:00}:{1:00}:{2:00}", {seconds / 3600 % 24, seconds / 60 % 60, seconds % 60});
  return seconds < 86400 ? time : Format("{0}.{1}", {seconds / 86400, time});
}

std::string LocalTimeText(std::uint32_t stamp) {
  const DateTime date = ToDateTime(stamp);
  return Format("{0}-{1:00}-{2:00} {3:00}:{4:00}:{5:00}",
                {date.Year(), date.Month(), date.Day(), date.Hour(), date.Minute(), date.Second()});
}

}  // namespace

AbsenceRewards::AbsenceRewards(Configs& configs, const ConfAbsenceRewards& conf, IInventory& inventory, Number m3_level,
                               Number time_getter, ErrorAction log_remote_error_action)
    : configs(configs),
      inventory(inventory),
      m3_level(std::move(m3_level)),
      time_getter(std::move(time_getter)),
      log_remote_error_action(std::move(log_remote_error_action)) {
  for (const ConfAbsenceReward& reward : conf.rewards) rewards.push_back({&reward});
}

// A longer absence before this one counts until the player is home: who comes back may look away while the game loads.
//
// A claim that lies ahead was made before the clock was set back. It counts from now, or the next would come too early.
void AbsenceRewards::UpdateLastAbsenceTime(std::uint32_t game_stop_time) {
  const std::uint32_t now = time_getter();
  if (game_stop_time != 0) {
    const std::uint32_t before = std::exchange(has_come_home, false) ? 0 : last_absence_time;
    last_absence_time = std::max(before, SecondsPassed(game_stop_time, now));
  }
  for (AbsenceReward& reward : rewards) reward.last_claimed_time = std::min(reward.last_claimed_time, now);
}

bool AbsenceRewards::TryClaimReward(SettledItems& claimed_reward) {
  claimed_reward.clear();
  AbsenceReward* const reward = last_absence_time == 0 ? nullptr : GetRewardForAbsence(last_absence_time);
  if (!reward) return false;
  const std::uint32_t now = time_getter();
  if (SecondsPassed(reward->last_claimed_time, now) < reward->conf->min_absence_time) {
    ReportTooEarly(*reward, now);
    return false;
  }

  claimed_reward = Inventory::OpenBoosterBoxIfExists(reward->conf->reward, configs);
  auto event = GameAnalytics::MakeEvent<EventAbsenceReward>();
  event.reward_id = reward->conf->id;
  GameAnalytics::EventBegin(event);
  inventory.Add(claimed_reward);
  GameAnalytics::EventCommit();
  reward->last_claimed_time = now;
  last_absence_time = 0;
  return true;
}

void AbsenceRewards::ReportTooEarly(const AbsenceReward& reward, std::uint32_t now) const {
  if (!log_remote_error_action) return;
  log_remote_error_action(Format(
      "player is trying to claim absence reward with id \"{0}\", but the min time interval({1}) has not yet passed "
      "between the current time({2}) and the last claim time({3}).",
      {reward.conf->id, TimeSpanText(reward.conf->min_absence_time), LocalTimeText(now),
       LocalTimeText(reward.last_claimed_time)}));
}

bool AbsenceRewards::Matcher(const ConfAbsenceReward& conf, std::uint32_t time_interval, std::uint32_t m3_level) {
  if (time_interval < conf.min_absence_time) return false;
  if (conf.max_absence_time != 0 && time_interval >= conf.max_absence_time) return false;
  if (std::int64_t{m3_level} < conf.min_m3_level) return false;
  return conf.max_m3_level < 1 || std::int64_t{m3_level} <= conf.max_m3_level;
}

AbsenceReward* AbsenceRewards::GetRewardForAbsence(std::uint32_t time_interval) {
  const std::uint32_t level = m3_level();
  if (level < FIRST_LEVEL) return nullptr;
  for (AbsenceReward& reward : rewards)
    if (Matcher(*reward.conf, time_interval, level)) return &reward;
  return nullptr;
}

AbsenceReward* AbsenceRewards::FindRewardById(const std::string& id) {
  for (AbsenceReward& reward : rewards)
    if (reward.conf->id == id) return &reward;
  return nullptr;
}

AbsenceRewardsLocalData AbsenceRewards::GetDataToSave() {
  AbsenceRewardsLocalData data;
  for (const AbsenceReward& reward : rewards) {
    AbsenceRewardData& row = data.rewards.emplace_back();
    row.id = reward.conf->id;
    row.last_claimed_time = reward.last_claimed_time;
  }
  return data;
}

void AbsenceRewards::OnLoad(AbsenceRewardsLocalData& data) {
  for (const AbsenceRewardData& row : data.rewards)
    if (AbsenceReward* const reward = FindRewardById(row.id)) reward->last_claimed_time = row.last_claimed_time;
}

}  // namespace game

/*
 * Keeps the claimed rewards, seen flags and time stamps of one event, and converts them from and
 * to a saved row. Loading also fits the stamps to the clock and the claimed count to the track,
 * since both may have changed since the save. Claims then move rewards_claimed along the steps,
 * while GetEnd and LayOver work out from the stamps when the event really ends.
 */
#include "events/progress/gvnt_progress.h"

#include <algorithm>

#include "common/g.h"
#include "common/latest_stamp.h"
#include "records/net/gvnt_info.h"

namespace game {

// The base is built before the member conf, so *conf is read while the parameter still owns the
// object.
GvntProgress::GvntProgress(std::unique_ptr<IGvntProgressConf> conf, std::uint32_t gvnt_id, EnumGvntType type)
    : GvntRewardSteps(*conf), gvnt_id(gvnt_id), type(type), conf(std::move(conf)) {}

GvntProgress::GvntProgress(std::unique_ptr<IGvntProgressConf> conf, const DataGvntProgression& row)
    : GvntProgress(std::move(conf), row.gvnt_id, row.gvnt_type) {
  is_ending_confirmed = row.is_ending_confirmed != 0;
  rewards_claimed = row.progress_rewards_claimed;
  progress_last_seen = row.progress_last_seen;
  items_seen_mask = std::uint64_t(row.reward_seen_mask_items);
  milestones_seen_mask = std::uint64_t(row.reward_seen_mask_milestones);
  resources_seen_mask = std::uint64_t(row.reward_seen_mask_resources);
  checkpoints_seen_mask = std::uint64_t(row.reward_seen_mask_checkpoints);
  cutscenes_mask = std::uint64_t(std::int64_t{row.cutscenes_mask});
  last_pots_check_time = row.last_pots_check_time;
  last_seen_start_stime = row.last_seen_start_stime;
  prolong_ftime = row.prolong_ftime;
  auto_prolong_ftime = row.auto_prolong_ftime;
  stime = row.stime;
  ftime = row.ftime;
  sr_time = row.sr_time;
  FollowTheClockBack();
  if (ftime != 0 && ftime < G::GetTimeStamp()) ResetItemsSeen();  // should the event come again, all is new
  // An update may have shortened the track.
  if (GetPeriodicRewardsCount() > 0 && rewards_claimed >= GetTotalRewardsCount()) rewards_claimed = GetRewardsCount();
  if (ftime == 0) TakeBackUnclaimedRewards();
}

// The player's clock may have been ahead when the event began. Else it would last until the clock is there again, and
// keep all others away.
void GvntProgress::FollowTheClockBack() {
  const std::uint32_t latest = LatestStamp();
  // Must run before sr_time is lowered below, or the difference would be 0. With sr_time 1500, an
  // end at 2100 and a latest stamp of 1000, the end moves to 1600 and the 600 seconds stay.
  if (auto_prolong_ftime != 0 && sr_time > latest) auto_prolong_ftime -= sr_time - latest;
  for (std::uint32_t* const stamp : {&last_pots_check_time, &last_seen_start_stime, &stime, &sr_time})
    *stamp = std::min(*stamp, latest);
}

// Steps that an update has removed leave the last ones counted as claimed, though nobody has given them.
void GvntProgress::TakeBackUnclaimedRewards() {
  // With 5 claimed, 4 steps left and no reward in the last, i starts at 4 and the count becomes 3.
  // The loop stops at the first step that has a reward.
  for (std::int32_t i = std::min(rewards_claimed, GetRewardsCount()); i > 0 && conf->LacksReward(i - 1); --i)
    rewards_claimed = i - 1;
}

DataGvntProgression GvntProgress::Save() const {
  DataGvntProgression row;
  row.gvnt_id = gvnt_id;
  row.gvnt_type = type;
  row.is_ending_confirmed = is_ending_confirmed;
  row.progress_rewards_claimed = rewards_claimed;
  row.progress_last_seen = progress_last_seen;
  row.reward_seen_mask_items = std::int64_t(items_seen_mask);
  row.reward_seen_mask_milestones = std::int64_t(milestones_seen_mask);
  row.reward_seen_mask_resources = std::int64_t(resources_seen_mask);
  row.reward_seen_mask_checkpoints = std::int64_t(checkpoints_seen_mask);
  // The low 32 bits are saved, so HasSeenDuring is kept for orders up to 28, which is bit 31.
  row.cutscenes_mask = std::int32_t(cutscenes_mask);
  row.last_pots_check_time = last_pots_check_time;
  row.last_seen_start_stime = last_seen_start_stime;
  row.prolong_ftime = prolong_ftime;
  row.auto_prolong_ftime = auto_prolong_ftime;
  row.stime = stime;
  row.ftime = ftime;
  row.sr_time = sr_time;
  return row;
}

std::int32_t GvntProgress::GetCurrentProgress() const {
  return conf->UseRewardsProgress() ? rewards_claimed : conf->GetCurrentProgress();
}

// Stores the progress that the reward needs, not its index. On an empty track the index falls
// below 0 and nothing is stored.
void GvntProgress::SetRewardShown(std::int32_t index) {
  index = std::min(index, GetTotalRewardsCount() - 1);  // an update may have shortened the track
  if (index >= 0) progress_last_seen = conf->GetProgressForReward(index);
}

const GvntProgress::Rewards* GvntProgress::ClaimNextReward() {
  const Rewards* const reward = GetNextReward();
  if (!reward) return nullptr;
  ++rewards_claimed;
  // After the last periodic reward the count returns to the first of them: with 10 regular and 3
  // periodic steps, the claim that makes 13 sets it to 10.
  if (GetPeriodicRewardsCount() > 0 && rewards_claimed >= GetTotalRewardsCount()) {
    rewards_claimed = GetRewardsCount();
    ResetPeriodicRewardItemsSeen();
  }
  return reward;
}

// A shop that begins takes its pieces back, and sells them in any order.
bool GvntProgress::HasGiven(std::uint32_t item) const {
  if (conf->IsShop()) return true;
  for (std::int32_t i = 0; i < std::min(rewards_claimed, GetTotalRewardsCount()); ++i)
    if (std::ranges::count(*GetRewardAt(i), item, &ItemAmount::proto_id) > 0) return true;
  return false;
}

void GvntProgress::ResetPeriodicRewardItemsSeen() {
  const auto reset = [this](std::int32_t item) { SetItemSeen(item, false); };
  for (std::int32_t i = GetRewardsCount(); i < GetTotalRewardsCount(); ++i) conf->ResetRewardItemsSeen(i, reset);
}

// Replaces an earlier end and doesn't add to it: 300 seconds set at 1000 and again at 1100 end at
// 1400.
void GvntProgress::SetProlongTime(std::uint32_t seconds) {
  prolong_ftime = G::GetTimeStamp() + seconds;
}

void GvntProgress::SetAutoProlongTime(std::uint32_t seconds) {
  auto_prolong_ftime = G::GetTimeStamp() + seconds;
}

std::uint32_t GvntProgress::GetEnd(std::uint32_t planned) const {
  if (prolong_ftime != 0) return prolong_ftime;
  return auto_prolong_ftime != 0 ? auto_prolong_ftime : planned;
}

// The order decides, as later blocks override earlier ones. The shortest time revives an event
// only from Finished, bought time makes any status Active while it runs, and the player's own
// finish beats both.
void GvntProgress::LayOver(GvntInfo& info) const {
  const std::uint32_t now = G::GetTimeStamp();
  if (auto_prolong_ftime != 0) {
    info.ftime = info.frtime = auto_prolong_ftime;
    if (now < auto_prolong_ftime && info.status == EnumGvntStatus::Finished) info.status = EnumGvntStatus::Active;
  }
  if (prolong_ftime != 0) {
    info.ftime = info.frtime = prolong_ftime;
    if (now < prolong_ftime) info.status = EnumGvntStatus::Active;
  }
  if (HasBeenFinished()) info.status = EnumGvntStatus::Finished;
}

void GvntProgress::UpdateLastPotsCheckTime() {
  last_pots_check_time = G::GetTimeStamp();
}

// HasBurningReward counts from this stamp, so a call starts the time of the extra reward anew.
void GvntProgress::UpdateLastSeenStartTime() {
  last_seen_start_stime = G::GetTimeStamp();
}

void GvntProgress::Set(std::uint64_t& mask, std::int32_t bit, bool value) {
  // The 1 must have 64 bits for shifts of 32 and more. Bit 3 gives 8, which turns a mask of 5 into
  // 13.
  const std::uint64_t flag = std::uint64_t{1} << (bit & 63);
  mask = value ? mask | flag : mask & ~flag;
}

}  // namespace game

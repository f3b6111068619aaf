/*
 * Counts a quest's chips and derives from the total how many reward steps are reached. The total
 * is never reduced by a step: the granted steps are counted anew from the first one each time,
 * which is why ToData saves the collected steps but not the granted ones. The steps between those
 * two numbers wait to be handed over. Update ends the quest by time, and CollectChips ignores one
 * that has ended.
 */
#include "progression/daily_quests/daily_quest.h"

#include <algorithm>

#include "common/g.h"
#include "progression/inventory/available_items.h"
#include "records/match3/elements.h"
#include "records/progression/rewards.h"
#include "records/save/progress.h"
#include "save/configs.h"
#include "ui/rewards/ui_reward_utils.h"

namespace game {

DailyQuest::DailyQuest(std::uint32_t id, const ConfDailyQuest& conf, std::uint32_t start_stamp, std::uint32_t duration)
    : id(id), conf(&conf), start_stamp(start_stamp), end_stamp(start_stamp + duration), remaining_time(duration) {}

DailyQuest::DailyQuest(std::uint32_t id, const ConfDailyQuest& conf, std::uint32_t start_stamp, std::uint32_t duration,
                       const DataDailyQuest& data)
    : DailyQuest(id, conf, start_stamp, duration) {
  rewards_collected = data.rewards_collected;
  // If one step is collected, its need has risen from 10 to 15 and 12 chips were saved, both
  // amounts are lifted to 15. Otherwise fewer steps could count as granted than are already
  // collected.
  const std::uint32_t paid = ChipsBefore(rewards_collected);  // an update may have raised what these steps need
  collected_chips_amount = std::max(std::uint32_t(data.collected_amount), paid);
  last_collected_chips_amount = std::max(std::uint32_t(data.last_collected_amount), paid);
  UpdateRewardsGranted(true);
}

void DailyQuest::CollectChips(std::uint32_t amount, bool with_x2) {
  if (state != State::Active) return;
  collected_chips_amount += amount;
  last_collected_with_x2 = with_x2;
  UpdateRewardsGranted(false);
}

// For steps of 10, 20 and 30 and a total of 35, the remainder goes 25, 5, -25, so two are granted.
// It is signed in order to fall below zero, and exactly 0 still grants the step.
void DailyQuest::UpdateRewardsGranted(bool init) {
  rewards_granted = 0;
  std::int64_t remainder = std::int32_t(collected_chips_amount);
  for (const ConfDailyQuestReward& step : conf->rewards) {
    remainder -= step.collect_amount;
    if (remainder < 0) break;
    ++rewards_granted;
    if (!init) OnRewardGranted();
  }
  if (rewards_granted >= RewardsCount()) state = State::EndedAllRewardsGranted;
}

// A quest begun too far ahead counts as over although its end is still to come. At end_stamp
// itself nothing remains, but the state changes only after it.
void DailyQuest::Update(std::uint32_t time_stamp) {
  const bool is_far_ahead = IsFarAhead(start_stamp, end_stamp - start_stamp, time_stamp);
  remaining_time = time_stamp < end_stamp && !is_far_ahead ? end_stamp - time_stamp : 0;
  if (state == State::Active && (end_stamp < time_stamp || is_far_ahead)) state = State::EndedByTime;
}

void DailyQuest::FollowTheClockBack(std::uint32_t time_stamp) {
  if (start_stamp <= time_stamp) return;
  // The end moves first, while the old start is still known, so the duration stays the same: 500
  // to 800 seen at 450 becomes 450 to 750.
  end_stamp -= start_stamp - time_stamp;
  start_stamp = time_stamp;
}

DataDailyQuest DailyQuest::ToData(std::uint32_t player_id) const {
  DataDailyQuest row;
  // The newbie quest runs under 0 but is stored under 0xFFFFFFFF, so a row's id must be mapped
  // back before it is compared with this one.
  row.id = id == NEWBIE_ID ? NEWBIE_ROW_ID : id;
  row.player_id = player_id;
  row.collected_amount = std::int32_t(collected_chips_amount);
  row.rewards_collected = std::uint8_t(rewards_collected);
  row.last_collected_amount = std::int32_t(last_collected_chips_amount);
  row.start_stamp = start_stamp;
  return row;
}

std::string DailyQuest::GetIcon() const {
  // The chip is looked up only if the quest has no icon of its own. If it isn't found either, the
  // result is empty.
  const auto* const chip = conf->icon.empty() ? G::self->conf->Find<M3ConfChip>(conf->chip) : nullptr;
  return chip ? chip->prefab : conf->icon;
}

std::string DailyQuest::GetFailedBubbleIcon() const {
  return conf->failed_bubble_icon.empty() ? GetIcon() : conf->failed_bubble_icon;
}

// With three steps, index 3 gives the last one. The quest needs at least one step, or else at()
// throws.
const ConfDailyQuestReward& DailyQuest::StepOrLast(std::uint32_t index) const {
  return GetRewardByIndex(std::min(index, RewardsCount() - 1));
}

std::uint32_t DailyQuest::ChipsBefore(std::uint32_t step) const {
  std::uint32_t chips = 0;
  for (std::uint32_t i = 0; i < std::min(step, RewardsCount()); ++i) chips += conf->rewards[i].collect_amount;
  return chips;
}

std::string DailyQuest::GetCurrentRewardIcon() const {
  return DailyQuestConfExtensions::GetIcon(GetCurrentReward());
}

// With steps of 10 and 20 granted and 35 chips in all, 5 count towards the next. Once all are
// granted, this is the surplus.
std::uint32_t DailyQuest::GetCurrentRewardCollectedChipsAmount() const {
  return collected_chips_amount - ChipsBefore(rewards_granted);
}

std::uint32_t DailyQuest::GetRewardToCollectCollectedChipsAmount() const {
  return GetRewardCollectedChipsAmount(rewards_collected, last_collected_chips_amount);
}

std::uint32_t DailyQuest::GetCurrentRewardToCollectMaxChipsAmount(std::uint32_t reward_index) const {
  return StepOrLast(reward_index).collect_amount;
}

// The difference is unsigned, so chips_collected must cover all steps before this one. For steps
// of 10 and 20, 25 chips give 15 at index 1, and more than 30 stay at 20. An index past the end
// reports the last step as full.
std::uint32_t DailyQuest::GetRewardCollectedChipsAmount(std::uint32_t reward_index,
                                                        std::uint32_t chips_collected) const {
  const std::uint32_t needed = StepOrLast(reward_index).collect_amount;
  return reward_index >= RewardsCount() ? needed : std::min(chips_collected - ChipsBefore(reward_index), needed);
}

// With one step collected and three granted, these are the steps at index 1 and 2.
std::vector<DailyQuest::ItemAmountWithIndex> DailyQuest::GetGrandedRewards() const {
  std::vector<ItemAmountWithIndex> steps;
  for (std::uint32_t i = rewards_collected; i < rewards_granted; ++i)
    steps.push_back({GetAvailableItem(conf->rewards[i].reward), i});
  return steps;
}

// The pointers lead into the quest's conf and hold only as long as its rewards do.
std::vector<const ConfDailyQuestReward*> DailyQuest::GetGrandedConfDailyQuestRewards() const {
  std::vector<const ConfDailyQuestReward*> steps;
  for (std::uint32_t i = rewards_collected; i < rewards_granted; ++i) steps.push_back(&conf->rewards[i]);
  return steps;
}

SettledItems DailyQuest::ItemAmountWithIndex::ToItemAmountList(const std::vector<ItemAmountWithIndex>& steps) {
  SettledItems list;
  for (const ItemAmountWithIndex& step : steps) list.push_back(step.item_amount);
  return list;
}

namespace DailyQuestConfExtensions {

ItemAmount GetAvailableReward(const ConfDailyQuestReward& reward) {
  return GetAvailableItem(reward.reward);
}

const ConfBase* GetConf(const ConfDailyQuestReward& reward) {
  return UIRewardUtils::GetConf(GetAvailableReward(reward));
}

std::string GetRewardName(const ConfDailyQuestReward& reward, bool short_time) {
  const ItemAmount item = GetAvailableReward(reward);
  return G::self->conf->Find<ProtoBoosterBox>(item.proto_id) ? "" : UIRewardUtils::GetRewardName(item, short_time);
}

// A step's own icon goes before that of its reward.
std::string GetIcon(const ConfDailyQuestReward& reward) {
  return reward.icon.empty() ? UIRewardUtils::GetIcon(GetAvailableReward(reward), true) : reward.icon;
}

}  // namespace DailyQuestConfExtensions

}  // namespace game

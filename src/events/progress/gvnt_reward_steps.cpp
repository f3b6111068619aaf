#include "events/progress/gvnt_reward_steps.h"

#include <algorithm>

#include "progression/inventory/available_items.h"
#include "script/runtime/task_manager.h"

namespace game {

// After a restart nobody knows any more what a claimed reward's conditions were: all of it is shown.
const GvntRewardSteps::Rewards* GvntRewardSteps::GetRewardAt(std::int32_t index) const {
  if (index < 0 || index >= GetTotalRewardsCount()) return nullptr;
  const Rewards& listed = source_.GetRewardAt(index);
  const auto is_for_all = [](const ItemAmount& item) {
    return item.proto_id != 0 && item.amount != 0 && VEXAExtensions::IsEmpty(item.condition);
  };
  if (std::ranges::all_of(listed, is_for_all)) return &listed;
  if (index < rewards_claimed) {
    const auto given = chosen_.find(index);
    return given == chosen_.end() ? &listed : &given->second;
  }
  return &(chosen_[index] = SeparateAvailableItems(listed));
}

const GvntRewardSteps::Rewards* GvntRewardSteps::GetNextRewardPrice() const {
  return rewards_claimed < GetTotalRewardsCount() ? &source_.GetRewardPriceAt(rewards_claimed) : nullptr;
}

std::int32_t GvntRewardSteps::GetNextRewardProgress() const {
  return source_.GetProgressForReward(std::min(rewards_claimed, GetTotalRewardsCount() - 1));
}

float GvntRewardSteps::Share(std::int32_t progress) const {
  return std::min(float(progress) / float(GetMaxProgress()), 1.0f);
}

}  // namespace game

#include "events/progress/gvnt_reward_steps.h"

#include <algorithm>

namespace game {

const GvntRewardSteps::Rewards* GvntRewardSteps::GetRewardAt(std::int32_t index) const {
  return index >= 0 && index < GetTotalRewardsCount() ? &source_.GetRewardAt(index) : nullptr;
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

/*
 * Settles what a listed reward means for this player and keeps the result by index, so that the
 * pointers given out stay usable. Until the claim each call settles it anew; afterwards the kept
 * result is returned.
 */
#include "events/progress/gvnt_reward_steps.h"

#include <algorithm>

#include "events/gvnt_shop_walks.h"
#include "progression/inventory/available_items.h"

namespace game {

const GvntRewardSteps::Rewards* GvntRewardSteps::GetRewardAt(std::int32_t index) const {
  if (index < 0 || index >= GetTotalRewardsCount()) return nullptr;
  const bool is_claimed = index < rewards_claimed;
  const auto known = chosen.find(index);
  if (is_claimed && known != chosen.end()) return &known->second;
  const auto& listed = source.GetRewardAt(index);
  // A claimed reward with nothing kept, as after loading, can't be settled by what is available
  // now, for that may have changed since the claim.
  Rewards reward = is_claimed ? GvntExtensions::AllAlternatives(listed) : SeparateAvailableItems(listed);
  Rewards& kept = chosen[index];
  if (kept != reward) kept = std::move(reward);  // somebody may be reading it
  return &kept;
}

const GvntRewardSteps::Price* GvntRewardSteps::GetNextRewardPrice() const {
  return rewards_claimed < GetTotalRewardsCount() ? &source.GetRewardPriceAt(rewards_claimed) : nullptr;
}

std::int32_t GvntRewardSteps::GetNextRewardProgress() const {
  // When all is claimed, the last step answers: with 3 steps and 3 claims, index 2.
  return source.GetProgressForReward(std::min(rewards_claimed, GetTotalRewardsCount() - 1));
}

float GvntRewardSteps::Share(std::int32_t progress) const {
  // Progress may pass the maximum: 12 of 10 gives 1.0, not 1.2.
  return std::min(float(progress) / float(GetMaxProgress()), 1.0f);
}

}  // namespace game

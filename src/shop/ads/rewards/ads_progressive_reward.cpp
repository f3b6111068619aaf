/*
 * Measures how full a reward is from a counter in the player's limits, and asks the advertisement
 * provider whether its placement may show a video. The two sides are independent: a full counter
 * does not consult the limitations, nor they the counter. Init of the base must run before the
 * counter is read, since value() throws on an empty optional.
 */
#include "shop/ads/rewards/ads_progressive_reward.h"

#include <algorithm>

#include "analytics/ab_testing.h"
#include "shop/ads/base_display_ads_provider.h"

namespace game {

// Clears the output first, so a caller that gets false holds an empty list. The reward is
// generated before the reset, while the counter is still full.
bool AdsProgressiveReward::TryTakeReward(SettledItems& reward) {
  reward.clear();
  if (!ProgressIsReached()) return false;
  reward = GenerateReward();
  ResetProgress();
  return true;
}

std::uint32_t AdsProgressiveReward::GetAmount() const {
  return std::min(progress.value().GetAmount(), GetTotalAmount());
}

// ProgressIsReached compares this with exactly 1, which works because GetAmount is clamped: 7 of 5
// gives 5/5. A total of 0 gives 0, so it does not count as full.
float AdsProgressiveReward::GetProgress() const {
  const std::uint32_t total = GetTotalAmount();
  return total == 0 ? 0 : float(GetAmount()) / float(total);
}

EnumAdPlacementStatus AdsProgressiveReward::CheckLimitations() const {
  return env.ads.limitations->CheckLimitations(GetAdsPlacement());
}

bool AdsProgressiveReward::IsAvailable() const {
  return IsEnabled() && env.ads.IsReady(GetAdsPlacement());
}

bool AdsProgressiveReward::IsUnlocked() const {
  return IsEnabled() && CheckLimitations() == EnumAdPlacementStatus::OK;
}

// A placement that is locked by its condition still passes here.
bool AdsProgressiveReward::IsUnlockedByLimits() const {
  const EnumAdPlacementStatus status = CheckLimitations();
  return status != EnumAdPlacementStatus::CooldownPacing && status != EnumAdPlacementStatus::CooldownCapping;
}

bool AdsProgressiveReward::IsUnlockedByCondition() const {
  return CheckLimitations() != EnumAdPlacementStatus::LockedByCondition;
}

bool AdsProgressiveReward::IsAllowedByVideoService() const {
  return IsEnabled() && env.ads.SystemIsReady(GetAdsPlacement());
}

std::uint32_t AdsProgressiveReward::GetRemainingLimitsTime() const {
  return env.ads.limitations->GetRemainingLimitsTime(GetAdsPlacement());
}

std::int32_t AdsProgressiveReward::GetABGroupIndex() const {
  return env.ab_testing.GetGroupFromConf("@ab_tests/ad_monetization");
}

// The reward may already have been taken and reset, so 0 after a success is told as full: 0 of 5
// becomes 5 of 5.
AdImpressionCombo::Progress AdComboProgressiveReward::GetProgress(const AdShowResult& result) const {
  const std::uint32_t amount = ad_reward.GetAmount(), total = ad_reward.GetTotalAmount();
  const bool has_just_completed = amount == 0 && result.IsSuccess();
  return {has_just_completed ? total : amount, total};
}

}  // namespace game

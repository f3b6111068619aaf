// Keeps what the offerwall and the publisher owe the player on the device, until the player is in the house to get it.
#pragma once

#include <memory>
#include <vector>

#include "shop/ads/offerwall/offerwall.h"

namespace game {

class OfferwallRewardsStorage {
 public:
  struct PendingSDKRewards {
    static constexpr const char* PREF_KEY = "RewardedOfferwallProvider_PendingSDKRewards";

    std::vector<OfferwallSDKRewardResult> list;  // the oldest first
  };

  explicit OfferwallRewardsStorage(std::shared_ptr<IOfferwallRules> offerwall_rules);

  void Store(const OfferwallSDKRewardResult& report);
  bool HasPendingReward() const { return !pending_sdk_rewards.list.empty(); }
  OfferwallRewardResult ClaimPendingReward();  // the oldest, which is forgotten with this

  void LoadLocal();  // what can't be read counts as nothing
  void SaveLocal() const;

 private:
  PendingSDKRewards pending_sdk_rewards;
  const std::shared_ptr<IOfferwallRules> offerwall_rules;
};

}  // namespace game

// Shows the offerwall, and puts the rewards that its services report into the storage.
#pragma once

#include <memory>

#include "shop/ads/base_display_ads_provider.h"
#include "shop/ads/offerwall/offerwall.h"

namespace game {

class OfferwallRewardsStorage;

class RewardedOfferwallProvider final : public BaseDisplayAdsProvider {
 public:
  RewardedOfferwallProvider(std::unique_ptr<IRewardedOfferwallSDK> its_sdk,
                            std::unique_ptr<IOfferwallSDKRewardCallbacks> callbacks,
                            const std::shared_ptr<IOfferwallRules>& rules, OfferwallRewardsStorage& rewards);

  // Initialize is called once the player has agreed to advertising. The callback may be empty, and runs for each
  // service that gets ready.
  void Initialize(AdInitDelegate on_ready);
  void Dispose();

  bool HasPromo(EnumAdPlacement placement) const;  // it pays more than usual
  static EnumAdPlacement GetFirstAvailablePlacement() { return EnumAdPlacement::OfferwallBankScreenTapjoy; }

 private:
  void OnSDKInitialized();
  void OnReward(OfferwallSDKRewardResult report);

  IRewardedOfferwallSDK& offerwall_sdk;
  const std::unique_ptr<IOfferwallSDKRewardCallbacks> callbacks;
  IOfferwallRules& rules;
  OfferwallRewardsStorage& rewards;
  AdInitDelegate OnInitComplete;
};

}  // namespace game

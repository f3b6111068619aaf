/*
 * Joins an offerwall SDK, which shows the wall, to the callbacks through which its services report
 * earnings. Each time the SDK reports that it is ready, the placement named by the rules is
 * prepared; each reward report gets its placement name and goes into the storage. The storage is
 * held by reference and must outlive the provider.
 */
#include "shop/ads/offerwall/rewarded_offerwall_provider.h"

#include <utility>

#include "shop/ads/offerwall/offerwall_callbacks.h"
#include "shop/ads/offerwall/offerwall_rewards_storage.h"

namespace game {

// offerwall_sdk is a typed view of the object that the base holds. It is taken from the base's sdk
// because its_sdk has already been moved from, and the cast is valid because its_sdk had that
// type.
RewardedOfferwallProvider::RewardedOfferwallProvider(std::unique_ptr<IRewardedOfferwallSDK> its_sdk,
                                                     std::unique_ptr<IOfferwallSDKRewardCallbacks> callbacks,
                                                     const std::shared_ptr<IOfferwallRules>& rules,
                                                     OfferwallRewardsStorage& rewards)
    : BaseDisplayAdsProvider(std::move(its_sdk), rules, rules),
      offerwall_sdk(static_cast<IRewardedOfferwallSDK&>(*sdk)),
      callbacks(std::move(callbacks)),
      rules(*rules),
      rewards(rewards) {}

void RewardedOfferwallProvider::Initialize(AdInitDelegate on_ready) {
  OnInitComplete = std::move(on_ready);
  // Set before anything starts, so that a report arriving during initialization finds its
  // listener.
  callbacks->SetRewardListener([this](const OfferwallSDKRewardResult& report) { OnReward(report); });
  callbacks->Initialize();
  offerwall_sdk.Initialize([this] { OnSDKInitialized(); });
}

void RewardedOfferwallProvider::OnSDKInitialized() {
  const std::string name = rules.GetSDKPlacement(GetFirstAvailablePlacement());
  if (!name.empty()) offerwall_sdk.PreparePlacement(name);
  if (OnInitComplete) OnInitComplete();
}

void RewardedOfferwallProvider::Dispose() {
  DisposeSDK();
  callbacks->Dispose();
}

// The sender's type tells which service has reported, and the name becomes the one that the rules
// give for that service's placement now. A report from another sender keeps its own name.
void RewardedOfferwallProvider::OnReward(OfferwallSDKRewardResult report) {
  if (dynamic_cast<const IronSourceOfferwallClientSideCallbacks*>(report.sender))
    report.placement_name = rules.GetSDKPlacement(EnumAdPlacement::OfferwallBankScreen);
  else if (dynamic_cast<const TapJoyOfferwallClientSideCallbacks*>(report.sender))
    report.placement_name = rules.GetSDKPlacement(EnumAdPlacement::OfferwallBankScreenTapjoy);
  rewards.Store(report);
}

bool RewardedOfferwallProvider::HasPromo(EnumAdPlacement placement) const {
  // A promo from the settings is enough; the SDK is asked only without one.
  if (rules.IsPromoActive(placement)) return true;
  const std::string name = rules.GetSDKPlacement(placement);
  return !name.empty() && offerwall_sdk.OfferwallHasPromo(name);
}

}  // namespace game

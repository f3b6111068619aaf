// Puts the advertisements together at the start, and is the way from every button to a video or the offerwall, and
// from every failure to the dialog that tells of it.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "core/owned.h"
#include "engine/base/engine_ns.h"
#include "shop/ads/offerwall/rewarded_offerwall_provider.h"
#include "shop/ads/rewarded_ads_provider.h"

namespace engine {
class SceneObject;
}

namespace game {

class ABTesting;
class RewardedAdsDebugInfo;
struct ConfRewardedAdsSettings;

struct RewardedAdsUtil {
  using Action = std::function<void()>;
  struct Config {
    Owned<RewardedAdsProvider> rewarded_ads;
    Owned<RewardedAdsDebugInfo> debug_info;
    Owned<RewardedOfferwallProvider> offerwall;
    Owned<OfferwallRewardsStorage> offerwall_rewards;
  };

  // The providers are not initialised: that waits for the player's consent.
  static Config ConfigureRewardedAds();
  static std::unique_ptr<IDisplayAdsSDK> PickSDK(const ConfRewardedAdsSettings& conf, const ABTesting& ab_testing);
  static std::unique_ptr<IRewardedOfferwallSDK> PickOfferwallSDK(IOfferwallRules& rules);
  static std::unique_ptr<IOfferwallSDKRewardCallbacks> InitOfferwallSDKCallbacks(const IRewardedOfferwallSDK* sdk);

  // Calls back once, unless there is no network or no consent, or it was a second tap. The button's window may be gone
  // by then.
  static void HandleAdButton(SceneObject& button, BaseDisplayAdsProvider& ads, EnumAdPlacement placement,
                             AdCompleteDelegate on_complete);

  // HandleImpressionError is for a result that is neither a success nor cancelled. The group is -1 without a test.
  static void HandleImpressionError(const AdShowResult& result, std::int32_t ab_group_index);
  static void HandleOfferwallDisplayError(const AdShowResult& result);
  static void ShowTryLaterUI();
  static void ShowContactSupportUI(const AdShowResult& result);
  static void ContactSupport(const AdShowResult& result);

  // Gives the oldest reward that waits. The action runs when its window has closed.
  static void ClaimOfferwallReward(Action on_complete);
  static void GrantOfferwallReward(const OfferwallRewardResult& result, Action on_complete);
  static void HandleOfferwallRewardError(const OfferwallRewardResult& result, Action on_complete);
  static void ContactSupportOfferwall(const OfferwallRewardResult& result);
};

}  // namespace game

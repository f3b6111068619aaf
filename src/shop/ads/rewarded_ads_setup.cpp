/*
 * Assembles the advertising objects from the settings and the device's services: SDKs at the
 * bottom, rules and accounting beside them, and the providers on top. Without device services
 * mocks take the SDKs' place, and the assembly stays the same. The order of construction matters,
 * because later objects keep references to earlier ones. Whatever may change during play, such as
 * the player's payments or test group, is passed as a function and read when it is asked for.
 */
#include <functional>
#include <utility>

#include "analytics/ab_testing.h"
#include "common/g.h"
#include "records/shop/ads.h"
#include "save/configs.h"
#include "save/settings_of.h"
#include "shop/ads/offerwall/combined_offerwall_sdk.h"
#include "shop/ads/offerwall/iron_source_offerwall_sdk.h"
#include "shop/ads/offerwall/mock_offerwall.h"
#include "shop/ads/offerwall/offerwall_rewards_storage.h"
#include "shop/ads/offerwall/offerwall_rules.h"
#include "shop/ads/offerwall/tap_joy_offerwall_sdk.h"
#include "shop/ads/rewarded_ads_debug_info.h"
#include "shop/ads/rewarded_ads_util.h"
#include "shop/ads/video/combined_display_ads_sdk.h"
#include "shop/ads/video/iron_source_ads_sdk.h"
#include "shop/ads/video/mock_video_ads_sdk.h"
#include "shop/ads/video/pkit_video_ads_sdk.h"
#include "shop/ads/video/video_ads_accounting.h"
#include "shop/billing/billing.h"

namespace game {
namespace {

using AreAllowed = std::function<bool()>;

// The mock gets the same availability check as a real SDK, so the test group applies to it too.
// The tag tells mocks apart, as two of them can sit in one combined SDK.
std::unique_ptr<IDisplayAdsSDK> MakeMockVideo(const char* tag, AreAllowed ad_available) {
  auto mock = std::make_unique<MockVideoAdsSDK>();
  mock->tag = tag;
  mock->ad_available = std::move(ad_available);
  return mock;
}

std::unique_ptr<IDisplayAdsSDK> MakePublisherVideo(AreAllowed ad_available) {
  if (!AdServices::device) return MakeMockVideo(MockVideoAdsSDK::PKIT_TAG, std::move(ad_available));
  auto video = std::make_unique<PKITVideoAdsSDK>(*G::self->pkit, AdServices::device->publisher_video);
  video->ad_available = std::move(ad_available);
  return video;
}

std::unique_ptr<IDisplayAdsSDK> MakeMediatedVideo(AreAllowed ad_available) {
  if (!AdServices::device) return MakeMockVideo("IronSource Video", std::move(ad_available));
  const auto& segments =
      SettingsOf<ConfAdISUsersSegmentation>(*G::self->conf, "@marketing/ads/iron_source/users_segmentation");
  return std::make_unique<IronSourceAdsSDK>(*AdServices::device, std::move(ad_available),
                                            *G::self->main_thread_dispatcher, segments);
}

}  // namespace

RewardedAdsUtil::Config RewardedAdsUtil::ConfigureRewardedAds() {
  const G& g = *G::self;
  const auto& conf = SettingsOf<ConfRewardedAdsSettings>(*g.conf, "@marketing/ads_settings");
  // Functions rather than references: billing is looked up at each call, so it need not exist yet
  // while the rules are built.
  const auto get_rfm = []() -> const UserRFM& { return *G::self->billing->user.rfm; };
  const auto get_offers = []() -> const OffersStore& { return *G::self->billing->offers; };
  // The rules keep a reference to conf, so the settings must live as long as they do. The storage
  // and the provider share this one object.
  const auto rules = std::make_shared<OfferwallRules>(conf, get_rfm, get_offers, G::GetTimeStamp);
  auto offerwall_sdk = PickOfferwallSDK(*rules);
  // The callbacks are chosen by the SDK's type, so this must come before the SDK is moved into the
  // provider.
  auto callbacks = InitOfferwallSDKCallbacks(offerwall_sdk.get());

  Config made;
  // Made before the provider, which keeps a reference to it. Returning the Config moves only the
  // pointer, and the storage stays where it is.
  made.offerwall_rewards = std::make_unique<OfferwallRewardsStorage>(rules);
  made.offerwall = std::make_unique<RewardedOfferwallProvider>(std::move(offerwall_sdk), std::move(callbacks), rules,
                                                               *made.offerwall_rewards);
  auto video_sdk = PickSDK(conf, *g.ab_testing);
  // One object is passed twice below, as the limits and as the mapping of placements, so both
  // roles work on the same state.
  const auto accounting = std::make_shared<VideoAdsAccounting>(conf, *g.limits, G::GetTimeStamp, *g.ab_testing);
  made.rewarded_ads = std::make_unique<RewardedAdsProvider>(std::move(video_sdk), accounting, accounting);
  // Comes last, because it refers to both providers.
  made.debug_info = std::make_unique<RewardedAdsDebugInfo>(*made.rewarded_ads, *made.offerwall, conf);
  return made;
}

// The player's group is known only after the save was loaded.
std::unique_ptr<IDisplayAdsSDK> RewardedAdsUtil::PickSDK(const ConfRewardedAdsSettings& conf,
                                                         const ABTesting& ab_testing) {
  // Runs when an SDK asks, not here. Each SDK gets its own copy, but all copies refer to the same
  // ab_testing, which must outlive them.
  const AreAllowed ad_available = [&ab_testing] {
    constexpr std::int32_t GROUP_WITHOUT_VIDEOS = 1;
    return ab_testing.GetGroupFromConf("@ab_tests/ad_monetization") != GROUP_WITHOUT_VIDEOS;
  };
  CombinedDisplayAdsSDK::List sdks;
  // The publisher's videos depend on the settings and go first in the list; the mediated ones are
  // always there.
  if (conf.pkit_cross_promo_allowed) sdks.push_back(MakePublisherVideo(ad_available));
  sdks.push_back(MakeMediatedVideo(ad_available));
  return std::make_unique<CombinedDisplayAdsSDK>(std::move(sdks));
}

std::unique_ptr<IRewardedOfferwallSDK> RewardedAdsUtil::PickOfferwallSDK(IOfferwallRules& rules) {
  if (!AdServices::device) return std::make_unique<MockOfferwallSDK>();
  CombinedOfferwallSDK::List sdks;
  sdks.push_back(std::make_unique<TapJoyOfferwallSDK>(AdServices::device->offerwall));
  sdks.push_back(std::make_unique<IronSourceOfferwallSDK>(AdServices::device->mediation));
  return std::make_unique<CombinedOfferwallSDK>(std::move(sdks), rules);
}

// Picks the callbacks that belong to the given SDK; they listen to the same service objects of the
// device that the SDK was made with. A new kind of SDK needs a case here, or it ends up with the
// mock callbacks.
std::unique_ptr<IOfferwallSDKRewardCallbacks> RewardedAdsUtil::InitOfferwallSDKCallbacks(
    const IRewardedOfferwallSDK* sdk) {
  const auto mediated = [] {
    return std::make_unique<IronSourceOfferwallClientSideCallbacks>(AdServices::device->mediation);
  };
  const auto direct = [] {
    return std::make_unique<TapJoyOfferwallClientSideCallbacks>(AdServices::device->offerwall);
  };
  if (dynamic_cast<const IronSourceOfferwallSDK*>(sdk)) return mediated();
  if (dynamic_cast<const TapJoyOfferwallSDK*>(sdk)) return direct();
  // The mock SDK, used without device services, has to leave here: mediated and direct both
  // dereference the device and must not run without it.
  if (!dynamic_cast<const CombinedOfferwallSDK*>(sdk)) return std::make_unique<MockOfferwallCallbacks>();
  // The combined SDK covers both services, so the rewards of both have to be heard.
  CombinedOfferwallClientSideCallbacks::List both;
  both.push_back(mediated());
  both.push_back(direct());
  return std::make_unique<CombinedOfferwallClientSideCallbacks>(std::move(both));
}

}  // namespace game

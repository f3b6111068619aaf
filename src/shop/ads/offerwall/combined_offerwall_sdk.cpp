/*
 * Passes the calls for an offerwall on to several services. Starting, pausing and disposing go to
 * all of them, and the question of availability goes to the one that owns the placement. Showing,
 * preparing and promos go to a single one, picked in the constructor.
 */
#include "shop/ads/offerwall/combined_offerwall_sdk.h"

#include <utility>

#include "shop/ads/offerwall/iron_source_offerwall_sdk.h"
#include "shop/ads/offerwall/tap_joy_offerwall_sdk.h"

namespace game {

CombinedOfferwallSDK::CombinedOfferwallSDK(List all, IOfferwallRules& rules) : sdks(std::move(all)), rules(rules) {
  // The map holds plain pointers to what sdks owns, and sdks is const, so they stay valid as long
  // as this object. Of two services of one type emplace keeps the first.
  for (const auto& sdk : sdks) {
    if (dynamic_cast<IronSourceOfferwallSDK*>(sdk.get()))
      placement_2_sdk_map.emplace(EnumAdPlacement::OfferwallBankScreen, sdk.get());
    if (dynamic_cast<TapJoyOfferwallSDK*>(sdk.get()))
      placement_2_sdk_map.emplace(EnumAdPlacement::OfferwallBankScreenTapjoy, sdk.get());
  }
  // With both IronSource and TapJoy in the list TapJoy shows; without TapJoy the first in the list
  // does, which is why the list must not be empty.
  actual_sdk_to_show = &SDKOf(EnumAdPlacement::OfferwallBankScreenTapjoy, *sdks.front());
}

IRewardedOfferwallSDK& CombinedOfferwallSDK::SDKOf(EnumAdPlacement placement, IRewardedOfferwallSDK& otherwise) const {
  const auto found = placement_2_sdk_map.find(placement);
  return found != placement_2_sdk_map.end() ? *found->second : otherwise;
}

bool CombinedOfferwallSDK::OfferwallHasPromo(const std::string& sdk_placement) {
  return actual_sdk_to_show->OfferwallHasPromo(sdk_placement);
}

void CombinedOfferwallSDK::PreparePlacement(const std::string& sdk_placement) {
  actual_sdk_to_show->PreparePlacement(sdk_placement);
}

void CombinedOfferwallSDK::Initialize(AdInitDelegate on_ready) {
  for (const auto& sdk : sdks) sdk->Initialize(on_ready);
}

void CombinedOfferwallSDK::Dispose() {
  for (const auto& sdk : sdks) sdk->Dispose();
}

bool CombinedOfferwallSDK::IsAdAvailable(const std::string& sdk_placement) {
  return SDKOf(rules.GetInGamePlacement(sdk_placement), *actual_sdk_to_show).IsAdAvailable(sdk_placement);
}

void CombinedOfferwallSDK::DisplayAd(const std::string& sdk_placement, AdSDKImpressionDelegate on_end) {
  actual_sdk_to_show->DisplayAd(sdk_placement, std::move(on_end));
}

void CombinedOfferwallSDK::LifecyclePause(bool paused) {
  for (const auto& sdk : sdks) sdk->LifecyclePause(paused);
}

}  // namespace game

// Advertisements that the player watches for a reward, from the button to the result.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/scene/scene_object.h"
#include "records/save/tracking_enums.h"
#include "records/shop/ads_enums.h"

namespace game {

using engine::SceneObject;
class RewardedAdsProvider;
class RewardedOfferwallProvider;

struct AdShowResult {
  struct RevenueData {
    bool IsValid() const { return !ad_platform.empty() && !revenue_currency.empty(); }

    std::string ad_platform, ad_source_network, ad_unit_name, ad_format, revenue_currency;
    double revenue_amount = 0;
  };

  bool IsSuccess() const {
    return placement != EnumAdPlacement::None && status == EnumAdPlacementStatus::OK && sdk_error.empty();
  }
  bool IsCancelled() const {
    return placement != EnumAdPlacement::None && status == EnumAdPlacementStatus::SysSDKCancelled;
  }

  EnumAdPlacement placement = EnumAdPlacement::None;
  EnumAdPlacementStatus status = EnumAdPlacementStatus::OK;
  std::string sdk_error;
  std::int32_t sdk_error_code = 0;
  std::string sdk_placement;
  RevenueData revenue;
};

struct RewardedAdsUtil {
  using OnComplete = std::function<void(const AdShowResult&)>;

  // stub: checks the connection and the player's consent, then shows the advertisement
  static void HandleAdButton(SceneObject& /*button*/, RewardedAdsProvider&, EnumAdPlacement, const OnComplete&) {}
  static void HandleAdButton(SceneObject& /*button*/, RewardedOfferwallProvider&, EnumAdPlacement, const OnComplete&) {}
  static void HandleOfferwallDisplayError(const AdShowResult&) {}  // stub: tells the player why not
  static void HandleImpressionError(const AdShowResult&, std::int32_t /*ab_group*/) {
  }                                                                                // stub: tells the player why not
  static void ClaimOfferwallReward(const std::function<void()>& done) { done(); }  // stub: gives it, with its window
};

}  // namespace game

// The provider of videos that the player watches for a reward.
#pragma once

#include <memory>
#include <string>
#include <utility>

#include "shop/ads/base_display_ads_provider.h"

namespace game {

class RewardedAdsProvider final : public BaseDisplayAdsProvider {
 public:
  RewardedAdsProvider(std::unique_ptr<IDisplayAdsSDK> sdk, std::shared_ptr<IDisplayAdsLimitations> limitations,
                      std::shared_ptr<IAdPlacementMapping> placements)
      : BaseDisplayAdsProvider(std::move(sdk), std::move(limitations), std::move(placements)) {}

  // Initialize is called once the player has agreed to advertising.
  void Initialize(AdInitDelegate on_ready, AdSegmentChangedDelegate on_segment_changed);
  void OnApplicationPause(bool paused) { sdk->LifecyclePause(paused); }
  void Dispose() { DisposeSDK(); }
  std::string GetPlayerAdSegment() const;  // empty without one
};

}  // namespace game

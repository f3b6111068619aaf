/*
 * Starts the video SDK and reads the player's segment from it. Segments are an optional interface
 * of the SDK, found by a cast at run time.
 */
#include "shop/ads/rewarded_ads_provider.h"

namespace game {

void RewardedAdsProvider::Initialize(AdInitDelegate on_ready, AdSegmentChangedDelegate on_segment_changed) {
  auto* const segments = dynamic_cast<IAdSegmentProvider*>(sdk.get());
  // Added before the start, so that a change during initialization is not missed.
  if (segments && on_segment_changed) segments->OnAdSegmentChanged.Add(std::move(on_segment_changed));
  sdk->Initialize(std::move(on_ready));
}

std::string RewardedAdsProvider::GetPlayerAdSegment() const {
  const auto* const segments = dynamic_cast<const IAdSegmentProvider*>(sdk.get());
  return segments ? segments->GetPlayerAdSegment() : std::string();
}

}  // namespace game

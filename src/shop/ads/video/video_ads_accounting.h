// Counts the videos that were watched in the player's limits, and says by them whether a placement may show another.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "shop/ads/display_ads.h"
#include "shop/ads/video/ad_placements_specs.h"

namespace game {

class Limits;
struct LimitId;

// Checking and counting are separate steps: CheckLimitations changes no count, so a watched video
// weighs on later checks once TrackImpression has been called for it.
class VideoAdsAccounting final : public IDisplayAdsLimitations, public IAdPlacementMapping {
 public:
  VideoAdsAccounting(const ConfRewardedAdsSettings& conf, Limits& limits, std::function<std::uint32_t()> GetTimeStamp,
                     ABTesting& ab_testing);

  EnumAdPlacementStatus CheckLimitations(EnumAdPlacement placement) override;
  std::uint32_t GetRemainingLimitsTime(EnumAdPlacement placement) override;
  void TrackImpression(EnumAdPlacement placement) override;
  std::string GetSDKPlacement(EnumAdPlacement placement) override { return GetSpec(placement).sdk_placement; }
  EnumAdPlacement GetInGamePlacement(const std::string& sdk_placement) override { return GetSpec(sdk_placement).type; }

  // Both lookups return a copy, so a spec in hand stays whole when a change of test group replaces
  // placements_specs.
  AdPlacementSpec GetSpec(EnumAdPlacement placement) { return placements_specs.Find(placement); }
  AdPlacementSpec GetSpec(const std::string& sdk_placement) { return placements_specs.Find(sdk_placement); }

 private:
  bool IsReached(const LimitId& key) const;

  // Held by reference, so the limits must outlive this object.
  Limits& limits;
  const std::function<std::uint32_t()> GetTimeStamp;
  AdPlacementsSpecs placements_specs;
  // The handler behind it writes to placements_specs through this object, so it must not outlive
  // it.
  Subscription group_changed;
};

}  // namespace game

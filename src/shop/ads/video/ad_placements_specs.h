// The settings by which each placement shows videos to this player: its own, or those of the player's test group.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "records/shop/ads.h"

namespace game {

class ABTesting;

struct AdPlacementSpec {
  bool IsValid() const { return !sdk_placement.empty(); }

  EnumAdPlacement type = EnumAdPlacement::None;
  std::string sdk_placement;
  EnumLimit pacing_limit = EnumLimit::none;   // counted for this placement
  EnumLimit capping_limit = EnumLimit::none;  // counted for all that name it
  ConfVEXA unlock_condition;
  std::int32_t ab_group_idx = -1;
};

class AdPlacementsSpecs {
 public:
  AdPlacementsSpecs(const ConfRewardedAdsSettings& conf, const ABTesting& ab_testing)
      : ab_testing(&ab_testing), conf(&conf) {}

  // Find returns an empty spec for a placement that is not configured.
  AdPlacementSpec Find(EnumAdPlacement placement);
  AdPlacementSpec Find(const std::string& sdk_placement);

  void RefreshSpecs();
  AdPlacementSpec ResolvePlacementSpec(const ConfRewardedAdBehaviour& behaviour) const;

 private:
  std::vector<AdPlacementSpec> placements;  // in the configuration's order; filled when it is first asked
  const ABTesting* ab_testing;
  const ConfRewardedAdsSettings* conf;
};

}  // namespace game

/*
 * Rebuilds the list of placement statuses at each save from what the two providers answer at that
 * moment, videos first and then offerwalls, both in the order of the settings.
 */
#include "shop/ads/rewarded_ads_debug_info.h"

#include "records/save/state.h"
#include "records/shop/ads.h"
#include "shop/ads/base_display_ads_provider.h"

namespace game {

void RewardedAdsDebugInfo::Save(DataGame& state) {
  // Without this the rows of earlier saves would pile up.
  state.ad_placements.clear();
  const auto add = [&state](const BaseDisplayAdsProvider& provider, EnumAdPlacement placement) {
    DataAdPlacementStatus& row = state.ad_placements.emplace_back();
    row.placement = placement;
    row.status = provider.GetStatus(placement);
  };
  for (const ConfRewardedAdBehaviour& video : conf.placements) add(ads, video.placement);
  for (const ConfAdOfferwallBehaviour& wall : conf.offerwalls) add(offerwall, wall.placement);
}

}  // namespace game

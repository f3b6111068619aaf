// Shows one advertisement at a time for the game's placements, and says why when it can't.
#pragma once

#include <memory>

#include "shop/ads/display_ads.h"
#include "shop/ads/owned_tasks.h"

namespace game {

class BaseDisplayAdsProvider {
 public:
  virtual ~BaseDisplayAdsProvider() = default;

  EnumAdPlacementStatus GetStatus(EnumAdPlacement placement) const;
  bool IsReady(EnumAdPlacement placement) const { return IsReady(GetStatus(placement)); }
  static bool IsReady(EnumAdPlacementStatus status) { return status == EnumAdPlacementStatus::OK; }
  bool SystemIsReady(EnumAdPlacement placement) const;  // nothing but limits and conditions is in the way

  bool IsShowing() const { return pending_placement != EnumAdPlacement::None || !shows.AreDone(); }  // or waits for one

  // The callback may be empty. While it runs, the provider is still busy with the advertisement.
  void ShowAd(EnumAdPlacement placement, AdCompleteDelegate OnComplete);

  const std::shared_ptr<IDisplayAdsLimitations> limitations;
  const std::shared_ptr<IAdPlacementMapping> placements;
  Event<EnumAdPlacement> OnAdCompleted;  // after each that has reached the service, however it has ended

 protected:
  BaseDisplayAdsProvider(std::unique_ptr<IDisplayAdsSDK> sdk, std::shared_ptr<IDisplayAdsLimitations> limitations,
                         std::shared_ptr<IAdPlacementMapping> placements);
  void DisposeSDK();

  const std::unique_ptr<IDisplayAdsSDK> sdk;

 private:
  static constexpr float FILL_WAIT_SEC = 5, FILL_POLL_SEC = 0.1f;

  Task<void> ShowWhenFilled(EnumAdPlacement placement, AdCompleteDelegate OnComplete);
  void OnSDKImpressionResult(const AdSDKResult& sdk_result);

  EnumAdPlacement pending_placement = EnumAdPlacement::None;
  AdCompleteDelegate pending_delegate;
  OwnedTasks shows;
};

}  // namespace game

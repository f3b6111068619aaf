// The publisher's own videos, as a service of advertisements.
#pragma once

#include <functional>
#include <string>

#include "shop/ads/ad_services.h"
#include "shop/ads/display_ads.h"
#include "shop/ads/owned_tasks.h"
#include "shop/ads/video/ad_availability_polling_cache.h"

namespace game {

class PKITBridge;

// The listener's events arrive here from outside, while Show waits on the two pending fields that
// they change. An impression is pending for as long as the delegate is set.
class PKITVideoAdsSDK final : public IDisplayAdsSDK, public IPublisherVideo::Listener {
 public:
  PKITVideoAdsSDK(const PKITBridge& pkit, IPublisherVideo& video);
  // The video service was given a bare pointer to this object, so it has to be withdrawn before
  // the object goes.
  ~PKITVideoAdsSDK() override { Dispose(); }

  void Initialize(AdInitDelegate on_ready) override;
  void Dispose() override;
  bool IsAdAvailable(const std::string& sdk_placement) override;
  void DisplayAd(const std::string& sdk_placement, AdSDKImpressionDelegate on_end) override;
  void LifecyclePause(bool) override {}
  std::string ToString() const override { return "PKITVideoAdsSDK"; }
  bool HasPendingImpression() const { return pending_impression_delegate != nullptr; }

  void OnAdvertisingFinished(bool skipped) override;
  void OnAdvertisingLoaded() override { pending_impression_loaded = true; }
  void OnAdvertisingLoadingError() override;

  std::function<bool()> ad_available = [] { return true; };

 private:
  // An availability answer may be 30 seconds old, which is why Show asks the service again before
  // it starts a video.
  static constexpr float AVAILABILITY_TTL_SEC = 30, LONGEST_VIDEO_SEC = 60, END_POLL_SEC = 0.5f;

  Task<void> Listen(AdInitDelegate on_ready);
  Task<void> Show();
  void CompleteImpression(const AdSDKResult& result);

  const PKITBridge& pkit;
  IPublisherVideo& video;
  AdAvailabilityPollingCache availability;
  AdSDKImpressionDelegate pending_impression_delegate;
  // Loading can also finish with no impression pending, so Show sets this afresh at its start.
  bool pending_impression_loaded = false;
  // False until Listen has registered the listener and again after Dispose; meanwhile
  // IsAdAvailable says no without asking the cache.
  bool is_listening = false;
  OwnedTasks waits;
};

}  // namespace game

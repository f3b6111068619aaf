// The mediation service's videos. Its events come late, twice and in any order; each video ends once all the same. It
// also sorts the player into a segment by what the videos on offer would earn.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "shop/ads/ad_services.h"
#include "shop/ads/display_ads.h"
#include "shop/ads/owned_tasks.h"
#include "shop/ads/video/ad_availability_polling_cache.h"

namespace game {

class MainThreadDispatcher;
struct ConfAdISUsersSegmentation;

class IronSourceAdsSDK final : public IDisplayAdsSDK, public IAdSegmentProvider {
 public:
  IronSourceAdsSDK(const AdServices& services, std::function<bool()> ad_available,
                   MainThreadDispatcher& main_thread_dispatcher, const ConfAdISUsersSegmentation& segmentation_conf);

  void Initialize(AdInitDelegate on_ready) override;
  void Dispose() override;
  bool IsAdAvailable(const std::string& sdk_placement) override;
  void DisplayAd(const std::string& sdk_placement, AdSDKImpressionDelegate on_end) override;
  void LifecyclePause(bool paused) override { agent.OnApplicationPause(paused); }
  std::string GetPlayerAdSegment() const override { return last_is_user_segment ? last_is_user_segment->name : ""; }
  std::string ToString() const override { return "IronSourceAdsSDK"; }
  bool HasPendingImpression() const { return pending_impression_delegate != nullptr; }

  inline static bool agent_initialized = false;  // the service starts once, however often the game does

 private:
  // Failures that a second attempt often gets past.
  static constexpr std::string_view KNOWN_ISSUES[] = {
      "Rewarded Video Show Fail - videoAd.isAdInvalidated() = true", "Rewarded Video - finishState as ERROR",
      "showRewardedVideo error: show called while no ads are available"};
  static constexpr float AVAILABILITY_TTL_SEC = 2, RETRY_DELAY_SEC = 5, REWARD_WAIT_SEC = 2, REWARD_POLL_SEC = 0.1f;

  void SubscribeToAgent();
  template <class... Args>
  void Hear(Event<Args...>& event, std::type_identity_t<std::function<void(Args...)>> on_main_thread);
  void OnInitializationCompleted();

  Task<void> OnVideoClosed();
  Task<void> OnVideoShowFailed(IAdMediation::Failure failure);
  void CompleteImpression(AdSDKResult result);

  void LoadSegment();
  void ApplySegmentation(double revenue);
  void SetSegment(const std::string& name, double revenue);

  const AdServices& services;
  IAdMediation& agent;
  const std::function<bool()> ad_available;
  MainThreadDispatcher& main_thread_dispatcher;
  const ConfAdISUsersSegmentation& segmentation_conf;

  AdSDKImpressionDelegate pending_impression_delegate;
  bool pending_impression_rewarded = false, pending_impression_watched_till_end = false;
  std::int32_t pending_impression_retry_attempts_left = 0;
  std::string pending_impression_placement;
  std::optional<IAdMediation::Impression> pending_impression_revenue_data;

  std::shared_ptr<const bool> initialized;  // events on their way to the main thread watch it
  AdInitDelegate pending_init_delegate;
  AdAvailabilityPollingCache availability;
  std::optional<IAdMediation::Segment> last_is_user_segment;
  std::vector<Subscription> subscriptions;
  OwnedTasks waits;
};

}  // namespace game

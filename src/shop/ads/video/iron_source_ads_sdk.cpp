/*
 * Shows rewarded videos through the ironSource mediation and gathers its separate events into one
 * result for each video. Hear brings every event to the main thread, where the handlers fill the
 * pending_impression fields or start a wait, and CompleteImpression builds the result and calls
 * the delegate. Apart from that, the revenue of an available video picks the player's segment,
 * which is stored in the preferences and told to the agent. Initialize comes first, and after
 * Dispose it can be called again.
 */
#include "shop/ads/video/iron_source_ads_sdk.h"

#include <algorithm>
#include <utility>

#include "analytics/stats_util.h"
#include "common/g.h"
#include "common/settings.h"
#include "core/device/main_thread_dispatcher.h"
#include "core/log.h"
#include "core/text/format.h"
#include "core/time/wait_until.h"
#include "engine/device/preferences.h"
#include "records/shop/ads.h"
#include "services/publisher/pkit_bridge.h"

namespace game {
namespace {

// The two entries are written and deleted together; LoadSegment tests only this one before it
// reads both.
constexpr const char* SEGMENT_PREF = "IS_USER_SEGMENT";
constexpr const char* REVENUE_PREF = "IS_USER_REVENUE";

// The lower bound is included and the upper is not, and -1 leaves a side open: a band from 0.5 to
// 2 holds 0.5 but not 2, so neighbours do not overlap.
bool BandHolds(const ConfAdISUserSegment& band, double revenue) {
  constexpr float OPEN = -1;
  return (band.min_revenue == OPEN || band.min_revenue <= revenue) &&
         (band.max_revenue == OPEN || band.max_revenue > revenue);
}

// A name that is not among the bands gets -1, below the first band's 0, so the step from it to any
// band counts as a promotion.
std::ptrdiff_t RankOfSegment(const std::vector<ConfAdISUserSegment>& bands, const std::string& name) {
  const auto found = std::ranges::find(bands, name, &ConfAdISUserSegment::segment);
  return found != bands.end() ? found - bands.begin() : -1;
}

// The invariant culture keeps the number in the same form whatever the device's language.
IAdMediation::Segment MakeSegment(std::string name, FormatArg revenue) {
  return {std::move(name), {{"playerecpm", Format("{0}", std::span(&revenue, 1), Culture::Invariant())}}};
}

}  // namespace

IronSourceAdsSDK::IronSourceAdsSDK(const AdServices& services, std::function<bool()> ad_available,
                                   MainThreadDispatcher& main_thread_dispatcher,
                                   const ConfAdISUsersSegmentation& segmentation_conf)
    : services(services),
      agent(services.mediation),
      ad_available(std::move(ad_available)),
      main_thread_dispatcher(main_thread_dispatcher),
      segmentation_conf(segmentation_conf),
      availability(
          [this](const std::string& name) { return agent.IsRewardedVideoAvailable() && agent.HasPlacement(name); },
          AVAILABILITY_TTL_SEC) {}

void IronSourceAdsSDK::Initialize(AdInitDelegate on_ready) {
  if (initialized) return;
  // Non-null means started. It is shared so that the weak pointers held by queued events expire
  // when Dispose drops it.
  initialized = std::make_shared<const bool>(true);
  LoadSegment();
  services.SetPrivacy();
  agent.SetUserId(StatsUtil::GetUserId());
  pending_init_delegate = std::move(on_ready);
  // Subscribing comes before Init, so that the agent's report of completion is heard.
  SubscribeToAgent();
  // Dispose leaves agent_initialized as it is, so a restart does not initialise the agent again
  // but reports readiness at once.
  if (agent_initialized)
    OnInitializationCompleted();
  else
    agent.Init(Settings::IRONSOURCE_APP_KEY);
  // The delegate is set after a restart, too: loading has put a listener of its own there.
  G::self->pkit->SetTCFConsentStatusDelegate([all = &services] { all->SetPrivacy(); });
}

// The events come on several threads, and act in the order in which they came.
template <class... Args>
void IronSourceAdsSDK::Hear(Event<Args...>& event, std::type_identity_t<std::function<void(Args...)>> on_main_thread) {
  // The check is made when the queued call runs, not when it is posted: an event queued before
  // Dispose is dropped, even if a new start has followed, because each start makes a new flag.
  const auto post = [dispatcher = &main_thread_dispatcher, alive = std::weak_ptr(initialized),
                     on_main_thread](Args... args) {
    dispatcher->Enqueue([alive, on_main_thread, args...] {
      if (!alive.expired()) on_main_thread(args...);
    });
  };
  subscriptions.push_back(event.Subscribe(post));
}

void IronSourceAdsSDK::SubscribeToAgent() {
  Hear(agent.OnVideoEnded, [this] { pending_impression_watched_till_end = true; });
  Hear(agent.OnVideoRewarded, [this] { pending_impression_rewarded = true; });
  Hear(agent.OnVideoClosed, [this] { waits.Run(OnVideoClosed()); });
  Hear(agent.OnVideoShowFailed, [this](const auto& failure) { waits.Run(OnVideoShowFailed(failure)); });
  Hear(agent.OnImpressionSuccess, [this](const auto& impression) { pending_impression_revenue_data = impression; });
  Hear(agent.OnAdAvailable, [this](std::optional<double> revenue) {
    if (revenue) ApplySegmentation(*revenue);
  });
  Hear(agent.OnSegmentReceived, [](const std::string& name) { Log::Info("Ad segment received: " + name); });
  Hear(agent.OnInitializationCompleted, [this] { OnInitializationCompleted(); });
}

void IronSourceAdsSDK::OnInitializationCompleted() {
  agent_initialized = true;
  if (const auto ready = std::exchange(pending_init_delegate, nullptr)) ready();
}

void IronSourceAdsSDK::Dispose() {
  subscriptions.clear();
  waits.CancelAll();
  initialized = nullptr;
}

// Only the last answer goes through the cache; the first two are asked afresh, so a "no" from them
// is not remembered.
bool IronSourceAdsSDK::IsAdAvailable(const std::string& sdk_placement) {
  return initialized && ad_available() && availability.IsAdAvailable(sdk_placement);
}

// DisplayAd forgets reports that came late for the last video: they say nothing about this one.
void IronSourceAdsSDK::DisplayAd(const std::string& sdk_placement, AdSDKImpressionDelegate on_end) {
  // A retry or a wait for a reward left from the last video would otherwise act on this one.
  waits.CancelAll();
  pending_impression_rewarded = pending_impression_watched_till_end = false;
  pending_impression_revenue_data.reset();
  pending_impression_placement = sdk_placement;
  pending_impression_delegate = std::move(on_end);
  pending_impression_retry_attempts_left = 1;
  agent.ShowRewardedVideo(sdk_placement);
}

// The reward may arrive after the closing, so a video watched to its end waits for it, up to
// REWARD_WAIT_SEC. One closed early is judged at once. Without a reward, either way ends as
// Cancelled.
Task<void> IronSourceAdsSDK::OnVideoClosed() {
  const std::function<bool()> is_rewarded = [this] { return pending_impression_rewarded; };
  if (pending_impression_watched_till_end) co_await WaitUntil(is_rewarded, REWARD_WAIT_SEC, REWARD_POLL_SEC);
  CompleteImpression({.status = is_rewarded() ? AdSDKResult::Status::Success : AdSDKResult::Status::Cancelled});
}

// Only a description found in KNOWN_ISSUES is tried again, and once: the first such failure takes
// the attempts from 1 to 0, and the second is reported as an error. The failure is taken by value
// because the coroutine outlives the call.
Task<void> IronSourceAdsSDK::OnVideoShowFailed(IAdMediation::Failure failure) {
  if (pending_impression_retry_attempts_left <= 0 || std::ranges::count(KNOWN_ISSUES, failure.description) == 0) {
    CompleteImpression({AdSDKResult::Status::Error, failure.code, failure.description, {}});
    co_return;
  }
  --pending_impression_retry_attempts_left;
  co_await Seconds{RETRY_DELAY_SEC};
  // The impression may have been completed during the delay, and then nothing must be shown.
  if (HasPendingImpression()) agent.ShowRewardedVideo(pending_impression_placement);
}

void IronSourceAdsSDK::CompleteImpression(AdSDKResult result) {
  if (!HasPendingImpression()) return;
  const auto& earned = pending_impression_revenue_data;
  if (result.status == AdSDKResult::Status::Success && earned && earned->revenue)
    result.revenue_data = {.ad_platform = "ironSource",
                           .ad_source_network = earned->ad_network,
                           .ad_unit_name = earned->ad_unit,
                           .ad_format = earned->instance_name,
                           .revenue_currency = "USD",
                           .revenue_amount = *earned->revenue};
  // The delegate is emptied before it is called, so that one set by a DisplayAd from within is not
  // wiped afterwards.
  std::exchange(pending_impression_delegate, nullptr)(result);
  // Answers from before this video no longer hold, so the next question goes to the agent.
  availability.ClearCache();
}

void IronSourceAdsSDK::LoadSegment() {
  const Preferences& stored = Preferences::Get();
  if (!stored.Has(SEGMENT_PREF)) return;
  last_is_user_segment = MakeSegment(stored.GetString(SEGMENT_PREF), stored.GetFloat(REVENUE_PREF));
  agent.SetSegment(*last_is_user_segment);
}

// With segmentation off, the stored segment goes too, so the next start loads none. Otherwise the
// first band that holds the revenue wins, and if none does, the present segment stays.
void IronSourceAdsSDK::ApplySegmentation(double revenue) {
  if (!segmentation_conf.enabled) {
    last_is_user_segment.reset();
    Preferences::Get().Delete(SEGMENT_PREF);
    Preferences::Get().Delete(REVENUE_PREF);
    return;
  }
  for (const ConfAdISUserSegment& band : segmentation_conf.segments)
    if (BandHolds(band, revenue)) return SetSegment(band.segment, revenue);
}

void IronSourceAdsSDK::SetSegment(const std::string& name, double revenue) {
  // The old name must be read before the segment is replaced.
  const std::string old_name = GetPlayerAdSegment();
  last_is_user_segment = MakeSegment(name, revenue);
  Preferences::Get().SetString(SEGMENT_PREF, name);
  Preferences::Get().SetFloat(REVENUE_PREF, float(revenue));
  agent.SetSegment(*last_is_user_segment);
  // The agent and the preferences have the new revenue by now even if the name is the same;
  // listeners hear only of a new name.
  if (name == old_name) return;
  const auto& bands = segmentation_conf.segments;
  // The order in the configuration is the rank: from band 0 to band 2 is a promotion, from 2 to 1
  // is not.
  const bool promotion_up = RankOfSegment(bands, old_name) < RankOfSegment(bands, name);
  OnAdSegmentChanged(name, old_name, revenue, promotion_up);
}

}  // namespace game

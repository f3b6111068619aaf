/*
 * Shows the publisher's videos and turns the listener's events into one result for each request
 * that ends. Initialize waits for the bridge, then registers this object as listener and starts
 * loading. DisplayAd stores the callback and runs Show, which loads if needed, starts the video
 * and waits for its end. The listener's events and the time limit meet in CompleteImpression,
 * where the first to arrive takes the callback and later ones do nothing.
 */
#include "shop/ads/video/pkit_video_ads_sdk.h"

#include <utility>

#include "core/time/wait_until.h"
#include "services/publisher/pkit_bridge.h"

namespace game {

PKITVideoAdsSDK::PKITVideoAdsSDK(const PKITBridge& pkit, IPublisherVideo& video)
    : pkit(pkit),
      video(video),
      availability([this](const std::string&) { return ad_available() && this->video.CanShowContent(); },
                   AVAILABILITY_TTL_SEC) {}

void PKITVideoAdsSDK::Initialize(AdInitDelegate on_ready) {
  waits.Run(Listen(std::move(on_ready)));
}

Task<void> PKITVideoAdsSDK::Listen(AdInitDelegate on_ready) {
  co_await Until{[this] { return pkit.IsInitialized(); }};
  is_listening = true;
  video.SetListener(this);
  video.StartLoadingContent();
  on_ready();
}

void PKITVideoAdsSDK::Dispose() {
  waits.CancelAll();
  // The listener is withdrawn just once, and not at all if Dispose comes while Listen still waits
  // for the bridge.
  if (std::exchange(is_listening, false)) video.SetListener(nullptr);
}

bool PKITVideoAdsSDK::IsAdAvailable(const std::string& sdk_placement) {
  return is_listening && availability.IsAdAvailable(sdk_placement);
}

void PKITVideoAdsSDK::DisplayAd(const std::string&, AdSDKImpressionDelegate on_end) {
  waits.CancelAll();  // the patience with the last video is not this one's
  pending_impression_delegate = std::move(on_end);
  waits.Run(Show());
}

// A video that never tells its end counts as watched.
Task<void> PKITVideoAdsSDK::Show() {
  const std::function<bool()> has_ended = [this] { return !HasPendingImpression(); };
  pending_impression_loaded = video.CanShowContent();
  if (!pending_impression_loaded) video.StartLoadingContent();
  // A loading error ends the impression without setting the flag, so the wait has to watch for
  // both.
  co_await Until{[this] { return pending_impression_loaded || !HasPendingImpression(); }};
  if (has_ended()) co_return;
  video.ShowContent("");
  co_await WaitUntil(has_ended, LONGEST_VIDEO_SEC, END_POLL_SEC);
  // If the player skipped at second 12, the callback is gone by now and this call changes nothing.
  OnAdvertisingFinished(false);
}

void PKITVideoAdsSDK::OnAdvertisingFinished(bool skipped) {
  CompleteImpression({.status = skipped ? AdSDKResult::Status::Cancelled : AdSDKResult::Status::Success});
}

void PKITVideoAdsSDK::OnAdvertisingLoadingError() {
  CompleteImpression(
      {.status = AdSDKResult::Status::Error,
       .error_code = 69,
       .error_message =
           "PKIT onAdvertisingLoadingError has been called. It doesn't clarify the cause of error though :("});
}

void PKITVideoAdsSDK::CompleteImpression(const AdSDKResult& result) {
  if (!HasPendingImpression()) return;
  // The state is emptied before the callback runs, since the callback may ask for the next video
  // and its new state must not be wiped.
  pending_impression_loaded = false;
  std::exchange(pending_impression_delegate, nullptr)(result);
  availability.ClearCache();
}

}  // namespace game

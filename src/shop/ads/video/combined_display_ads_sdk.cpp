/*
 * Passes calls on to a list of services and shows each video through the first that has one. The
 * order of the list is the priority: Prioritize rearranges it at the start and after each video,
 * and DisplayAd searches it from the front. Readiness is reported once all services have reported
 * theirs.
 */
#include "shop/ads/video/combined_display_ads_sdk.h"

#include <algorithm>

#include "shop/ads/video/mock_video_ads_sdk.h"
#include "shop/ads/video/pkit_video_ads_sdk.h"

namespace game {

void CombinedDisplayAdsSDK::Initialize(AdInitDelegate on_ready) {
  pending_init_delegate = std::move(on_ready);
  sdks_initialized = 0;
  for (const auto& sdk : sdks) {
    if (auto* const segments = dynamic_cast<IAdSegmentProvider*>(sdk.get()))
      segment_changes.push_back(segments->OnAdSegmentChanged.Subscribe(std::cref(OnAdSegmentChanged)));
    sdk->Initialize([this] { OnSDKInitialized(); });
  }
  pkit_mediation_enabled = std::ranges::any_of(sdks, IsPKIT);
  Prioritize();
}

// Of 3 services, the first two reports return here and the third calls the delegate. It is emptied
// before the call, so a further report finds nothing to run.
void CombinedDisplayAdsSDK::OnSDKInitialized() {
  if (++sdks_initialized < sdks.size()) return;
  if (const auto ready = std::exchange(pending_init_delegate, nullptr)) ready();
}

bool CombinedDisplayAdsSDK::IsPKIT(const std::unique_ptr<IDisplayAdsSDK>& sdk) {
  if (const auto* const mock = dynamic_cast<const MockVideoAdsSDK*>(sdk.get()))
    return mock->tag == MockVideoAdsSDK::PKIT_TAG;
  return dynamic_cast<const PKITVideoAdsSDK*>(sdk.get()) != nullptr;
}

// Without the flag, a list that lacks PKIT would have its end iterator swapped. The move is a
// swap: A, B, PKIT becomes PKIT, B, A for its turn, and A, B, PKIT again after it.
void CombinedDisplayAdsSDK::Prioritize() {
  if (!pkit_mediation_enabled) return;
  const bool is_its_turn = impressions_count_this_session >= IMPRESSIONS_BEFORE_PKIT && !pkit_shown_this_session;
  std::iter_swap(std::ranges::find_if(sdks, IsPKIT), is_its_turn ? sdks.begin() : sdks.end() - 1);
}

bool CombinedDisplayAdsSDK::IsAdAvailable(const std::string& sdk_placement) {
  return std::ranges::any_of(sdks, [&](const auto& sdk) { return sdk->IsAdAvailable(sdk_placement); });
}

// DisplayAd lets the last service report in its own way when none has a video.
void CombinedDisplayAdsSDK::DisplayAd(const std::string& sdk_placement, AdSDKImpressionDelegate on_end) {
  const auto& chosen =
      *std::find_if(sdks.begin(), sdks.end() - 1, [&](const auto& sdk) { return sdk->IsAdAvailable(sdk_placement); });
  // Whether it is PKIT is settled now, as the list may be in another order when the video ends.
  // Failed and cancelled videos count too. The order is renewed before on_end, which may ask for
  // the next video.
  chosen->DisplayAd(sdk_placement, [this, is_pkit = IsPKIT(chosen), on_end = std::move(on_end)](const auto& result) {
    ++impressions_count_this_session;
    if (is_pkit) pkit_shown_this_session = true;
    Prioritize();
    on_end(result);
  });
}

void CombinedDisplayAdsSDK::LifecyclePause(bool paused) {
  for (const auto& sdk : sdks) sdk->LifecyclePause(paused);
}

void CombinedDisplayAdsSDK::Dispose() {
  segment_changes.clear();
  for (const auto& sdk : sdks) sdk->Dispose();
}

std::string CombinedDisplayAdsSDK::GetPlayerAdSegment() const {
  for (const auto& sdk : sdks)
    if (const auto* const segments = dynamic_cast<const IAdSegmentProvider*>(sdk.get()))
      return segments->GetPlayerAdSegment();
  return {};
}

}  // namespace game

/*
 * Checks whether a placement may show an advertisement, waits a little when the service has none
 * to offer, shows it and passes the outcome on. ShowAd starts a task that ends either in a refusal
 * to the callback or in DisplayAd, whose result comes back through OnSDKImpressionResult. The
 * pending placement and delegate tie these two halves together, and any pending placement but None
 * marks the provider as busy.
 */
#include "shop/ads/base_display_ads_provider.h"

#include <exception>
#include <utility>

#include "core/log.h"
#include "core/time/wait_until.h"

namespace game {

BaseDisplayAdsProvider::BaseDisplayAdsProvider(std::unique_ptr<IDisplayAdsSDK> sdk,
                                               std::shared_ptr<IDisplayAdsLimitations> limitations,
                                               std::shared_ptr<IAdPlacementMapping> placements)
    : limitations(std::move(limitations)), placements(std::move(placements)), sdk(std::move(sdk)) {}

EnumAdPlacementStatus BaseDisplayAdsProvider::GetStatus(EnumAdPlacement placement) const {
  using enum EnumAdPlacementStatus;
  // Busy lasts from just before DisplayAd until the callback has run; the wait for a fill doesn't
  // count.
  if (pending_placement != EnumAdPlacement::None) return SysBusy;
  if (!limitations || !placements || !sdk) return SysSDKError;
  try {
    if (const EnumAdPlacementStatus limited = limitations->CheckLimitations(placement); limited != OK) return limited;
    const std::string name = placements->GetSDKPlacement(placement);
    if (name.empty()) return SysBadPlacement;
    return sdk->IsAdAvailable(name) ? OK : SysSDKNoFill;
  } catch (const std::exception& error) {
    Log::ErrorRemote(std::string("Error in ads sdk: ") + error.what()).Forget();
    return SysSDKError;
  }
}

bool BaseDisplayAdsProvider::SystemIsReady(EnumAdPlacement placement) const {
  return GetStatus(placement) < EnumAdPlacementStatus::SysBusy;  // the first of the system's own
}

void BaseDisplayAdsProvider::ShowAd(EnumAdPlacement placement, AdCompleteDelegate OnComplete) {
  shows.Run(ShowWhenFilled(placement, std::move(OnComplete)));
}

Task<void> BaseDisplayAdsProvider::ShowWhenFilled(EnumAdPlacement placement, AdCompleteDelegate OnComplete) {
  EnumAdPlacementStatus status = GetStatus(placement);
  if (status == EnumAdPlacementStatus::SysSDKNoFill) {
    const std::function<bool()> is_filled = [this, placement] { return IsReady(placement); };
    co_await WaitUntil(is_filled, FILL_WAIT_SEC, FILL_POLL_SEC);
    // Another show may have begun during the wait, so the status is read afresh and can now be
    // SysBusy as well as OK.
    status = GetStatus(placement);
  }
  if (!IsReady(status)) {
    if (OnComplete) OnComplete(AdShowResult::UnexpectedPlacementState(placement, status));
    co_return;
  }
  // Both are set before DisplayAd, so that they are in place even if the service reports from
  // within the call.
  pending_placement = placement;
  pending_delegate = std::move(OnComplete);
  sdk->DisplayAd(placements->GetSDKPlacement(placement),
                 [this](const AdSDKResult& result) { OnSDKImpressionResult(result); });
}

void BaseDisplayAdsProvider::OnSDKImpressionResult(const AdSDKResult& sdk_result) {
  if (sdk_result.status == AdSDKResult::Status::Success) limitations->TrackImpression(pending_placement);
  const auto result =
      AdShowResult::FromSDKResult(pending_placement, placements->GetSDKPlacement(pending_placement), sdk_result);
  std::exception_ptr failure;  // thrown at the end: the next advertisement must not be held up by it
  try {
    if (const auto complete = std::exchange(pending_delegate, nullptr)) complete(result);
  } catch (...) {
    failure = std::current_exception();
  }
  // Reset even if the callback threw, and before OnAdCompleted, so that a listener can ask for the
  // next advertisement. The callback itself would still get SysBusy.
  pending_placement = EnumAdPlacement::None;
  OnAdCompleted(result.placement);
  if (failure) std::rethrow_exception(failure);
}

void BaseDisplayAdsProvider::DisposeSDK() {
  shows.CancelAll();
  sdk->Dispose();
}

}  // namespace game

/*
 * Takes one offerwall service through its states: connecting, with a growing wait between
 * attempts, and then keeping a placement loaded by requesting it again after each show or
 * dismissal. Subscriptions belong to the current phase and are dropped when it ends. An impression
 * completes when the content appears, or when the app resumes before that, and its delegate runs
 * once.
 */
#include "shop/ads/offerwall/tap_joy_offerwall_sdk.h"

#include <utility>

#include "common/settings.h"

namespace game {

void TapJoyOfferwallSDK::Initialize(AdInitDelegate on_ready) {
  OnInitComplete = std::move(on_ready);
  // While a connection is under way, a second call only replaces the callback.
  if (state != TapjoyAgentState::NotInitialized && state != TapjoyAgentState::Disposed) return;
  attempt = 0;
  Connect(Settings::TAPJOY_APP_KEY);
}

void TapJoyOfferwallSDK::Connect(const std::string& app_key) {
  state = TapjoyAgentState::Connecting;
  ++attempt;
  subscriptions.push_back(service.OnConnectSuccess.Subscribe([this] { OnConnectSuccess(); }));
  subscriptions.push_back(service.OnConnectFailure.Subscribe([this] { retries.Run(OnConnectFailure()); }));
  service.Connect(app_key);
}

void TapJoyOfferwallSDK::OnConnectSuccess() {
  subscriptions.clear();
  subscriptions.push_back(service.OnContentDismiss.Subscribe([this] { Reload(); }));
  subscriptions.push_back(service.OnContentShow.Subscribe([this] {
    CompleteImpression();
    Reload();
  }));
  // Set before the callback runs, because PreparePlacement, which the provider calls from it, does
  // nothing in any other state.
  state = TapjoyAgentState::Initialized;
  service.GetCurrencyBalance();
  OnInitComplete();
}

Task<void> TapJoyOfferwallSDK::OnConnectFailure() {
  subscriptions.clear();
  // The first failure leads to a wait of 1 * 10 = 10 seconds and the second to 20. The third gives
  // up, and the state it leaves lets a later Initialize start again from attempt 0.
  if (attempt >= MAX_ATTEMPTS) {
    state = TapjoyAgentState::NotInitialized;
    co_return;
  }
  co_await Seconds{float(attempt) * RETRY_STEP_SEC};
  Connect({});
}

void TapJoyOfferwallSDK::Dispose() {
  state = TapjoyAgentState::Disposed;
  subscriptions.clear();
  // Otherwise a retry that is still waiting would connect again after the disposal.
  retries.CancelAll();
}

void TapJoyOfferwallSDK::PreparePlacement(const std::string& sdk_placement) {
  if (state != TapjoyAgentState::Initialized) return;
  service.CreatePlacement(sdk_placement);
  prepared_placement = sdk_placement;
  service.RequestContent(sdk_placement);
}

bool TapJoyOfferwallSDK::IsAdAvailable(const std::string& sdk_placement) {
  return state == TapjoyAgentState::Initialized && prepared_placement == sdk_placement &&
         service.IsContentReady(sdk_placement) && service.IsContentAvailable(sdk_placement);
}

// DisplayAd may be called although only the other service has an offerwall.
void TapJoyOfferwallSDK::DisplayAd(const std::string&, AdSDKImpressionDelegate on_end) {
  if (!prepared_placement)
    return on_end({.status = AdSDKResult::Status::Error, .error_message = "No offerwall has been prepared"});
  // Stored before the call, so that a show event raised during it finds the delegate.
  pending_impression_delegate = std::move(on_end);
  pending_impression_opened = true;
  service.ShowContent(*prepared_placement);
}

void TapJoyOfferwallSDK::Reload() {
  if (prepared_placement) service.RequestContent(*prepared_placement);
  service.GetCurrencyBalance();
}

void TapJoyOfferwallSDK::LifecyclePause(bool paused) {
  // Covers a return to the game without a show event. If the event came first, the flag is already
  // down and nothing happens.
  if (!paused && pending_impression_opened) CompleteImpression();
}

void TapJoyOfferwallSDK::CompleteImpression() {
  if (!HasPendingImpression()) return;
  service.GetCurrencyBalance();
  pending_impression_opened = false;
  // The member is emptied before the delegate runs, so the delegate may start another impression,
  // and a late event finds nothing pending.
  std::exchange(pending_impression_delegate, nullptr)({});
}

}  // namespace game

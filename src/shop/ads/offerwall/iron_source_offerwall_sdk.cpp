/*
 * Shows the mediation service's offerwall and turns its events into a report to the pending
 * delegate. Closing, failing and coming back to the game all lead to CompleteImpression, where the
 * first to arrive takes the delegate and the later ones find none.
 */
#include "shop/ads/offerwall/iron_source_offerwall_sdk.h"

#include <utility>

namespace game {

void IronSourceOfferwallSDK::Initialize(AdInitDelegate on_ready) {
  // A repeated call must not subscribe twice, but it still calls on_ready.
  if (!initialized()) {
    subscriptions.push_back(agent.OnOfferwallClosed.Subscribe([this] { CompleteImpression({}); }));
    subscriptions.push_back(agent.OnOfferwallOpened.Subscribe([this] { pending_impression_opened = true; }));
    subscriptions.push_back(agent.OnOfferwallShowFailed.Subscribe([this](const IAdMediation::Failure& failure) {
      CompleteImpression({AdSDKResult::Status::Error, failure.code, failure.description, {}});
    }));
  }
  on_ready();
}

void IronSourceOfferwallSDK::DisplayAd(const std::string& sdk_placement, AdSDKImpressionDelegate on_end) {
  pending_impression_delegate = std::move(on_end);
  // Cleared so that a resume before this offerwall has opened doesn't complete it.
  pending_impression_opened = false;
  agent.ShowOfferwall(sdk_placement);
}

// A player who comes back from a task may never close the offerwall.
void IronSourceOfferwallSDK::LifecyclePause(bool paused) {
  if (!paused && pending_impression_opened) CompleteImpression({});
}

void IronSourceOfferwallSDK::CompleteImpression(const AdSDKResult& result) {
  if (!HasPendingImpression()) return;
  pending_impression_opened = false;
  // The delegate is taken out before it is called, so it may start another DisplayAd.
  std::exchange(pending_impression_delegate, nullptr)(result);
}

}  // namespace game

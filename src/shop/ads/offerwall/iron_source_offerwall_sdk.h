// The mediation service's offerwall.
#pragma once

#include <string>
#include <vector>

#include "shop/ads/ad_services.h"
#include "shop/ads/offerwall/offerwall.h"

namespace game {

// Holds at most one pending impression, and a delegate that isn't empty is the sign of it. The
// agent is kept by reference and must outlive this object.
class IronSourceOfferwallSDK final : public IRewardedOfferwallSDK {
 public:
  explicit IronSourceOfferwallSDK(IAdMediation& agent) : agent(agent) {}

  bool OfferwallHasPromo(const std::string&) override { return false; }
  void PreparePlacement(const std::string&) override {}
  void Initialize(AdInitDelegate on_ready) override;
  // Emptying the list also makes initialized() false, so nothing is available until the next
  // Initialize, which subscribes anew.
  void Dispose() override { subscriptions.clear(); }
  bool IsAdAvailable(const std::string&) override { return initialized() && agent.IsOfferwallAvailable(); }
  void DisplayAd(const std::string& sdk_placement, AdSDKImpressionDelegate on_end) override;
  void LifecyclePause(bool paused) override;
  std::string ToString() const override { return "IronSourceOfferwallSDK"; }
  bool HasPendingImpression() const { return pending_impression_delegate != nullptr; }

 private:
  bool initialized() const { return !subscriptions.empty(); }
  void CompleteImpression(const AdSDKResult& result);

  IAdMediation& agent;
  AdSDKImpressionDelegate pending_impression_delegate;
  // Set by the opened event and cleared when the impression ends; a resume completes the
  // impression only while it is set.
  bool pending_impression_opened = false;
  std::vector<Subscription> subscriptions;
};

}  // namespace game

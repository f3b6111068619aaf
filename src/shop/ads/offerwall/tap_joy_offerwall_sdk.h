// The offerwall service: connects in up to three attempts, keeps one placement loaded, and asks for the player's
// earnings at every occasion.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "shop/ads/ad_services.h"
#include "shop/ads/offerwall/offerwall.h"
#include "shop/ads/owned_tasks.h"

namespace game {

class TapJoyOfferwallSDK final : public IRewardedOfferwallSDK {
 public:
  enum class TapjoyAgentState : std::int32_t { NotInitialized = 0, Connecting = 1, Initialized = 2, Disposed = 3 };

  explicit TapJoyOfferwallSDK(IOfferwallService& service) : service(service) {}

  bool OfferwallHasPromo(const std::string&) override { return false; }
  void PreparePlacement(const std::string& sdk_placement) override;
  void Initialize(AdInitDelegate on_ready) override;
  void Dispose() override;
  bool IsAdAvailable(const std::string& sdk_placement) override;
  void DisplayAd(const std::string& sdk_placement, AdSDKImpressionDelegate on_end) override;  // ends as it appears
  void LifecyclePause(bool paused) override;
  std::string ToString() const override { return "TapJoyOfferwallSDK"; }
  bool HasPendingImpression() const { return pending_impression_delegate != nullptr; }

 private:
  static constexpr std::uint32_t MAX_ATTEMPTS = 3;
  static constexpr float RETRY_STEP_SEC = 10;

  void Connect(const std::string& app_key);
  void OnConnectSuccess();
  Task<void> OnConnectFailure();
  void Reload();
  void CompleteImpression();

  IOfferwallService& service;
  AdSDKImpressionDelegate pending_impression_delegate;
  bool pending_impression_opened = false;
  TapjoyAgentState state = TapjoyAgentState::NotInitialized;
  std::optional<std::string> prepared_placement;
  std::uint32_t attempt = 0;
  AdInitDelegate OnInitComplete;
  std::vector<Subscription> subscriptions;  // to the connection, and then to the placement
  OwnedTasks retries;
};

}  // namespace game

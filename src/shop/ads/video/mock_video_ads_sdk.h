// Stands in for a service of videos where there is none: its "video" is a message with a button.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "shop/ads/display_ads.h"
#include "shop/ads/owned_tasks.h"

namespace game {

class MockVideoAdsSDK final : public IDisplayAdsSDK {
 public:
  enum class SimulatedError : std::int32_t { None = 0, Generic = 1, FBAdInvalidated = 2 };
  static constexpr const char* PKIT_TAG = "PKIT Video";

  void Initialize(AdInitDelegate on_ready) override { on_ready(); }
  void Dispose() override;
  bool IsAdAvailable(const std::string& sdk_placement) override;
  void DisplayAd(const std::string& sdk_placement, AdSDKImpressionDelegate on_end) override;
  void LifecyclePause(bool) override {}
  std::string ToString() const override { return "MockVideoAdsSDK - " + tag; }

  std::function<bool()> ad_available = [] { return true; };
  SimulatedError throw_error = SimulatedError::None;
  float fill_delay = 0;  // not 0: it has nothing until the real time `fill_time`
  float fill_time = 0;
  std::string tag = "Rewarded Video";

 private:
  Task<void> Play(AdSDKImpressionDelegate on_end);

  std::shared_ptr<AdSDKImpressionDelegate> pending;  // its message may outlive it
  OwnedTasks plays;
};

}  // namespace game

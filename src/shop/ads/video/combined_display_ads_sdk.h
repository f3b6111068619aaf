// CombinedDisplayAdsSDK puts several services of videos behind one face. The publisher's own gets one turn in a run,
// after two others.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "shop/ads/display_ads.h"

namespace game {

class CombinedDisplayAdsSDK final : public IDisplayAdsSDK, public IAdSegmentProvider {
 public:
  using List = std::vector<std::unique_ptr<IDisplayAdsSDK>>;

  explicit CombinedDisplayAdsSDK(List sdks) : sdks(std::move(sdks)) {}  // at least one

  void Initialize(AdInitDelegate on_ready) override;
  void Dispose() override;
  bool IsAdAvailable(const std::string& sdk_placement) override;
  void DisplayAd(const std::string& sdk_placement, AdSDKImpressionDelegate on_end) override;
  void LifecyclePause(bool paused) override;
  std::string GetPlayerAdSegment() const override;
  std::string ToString() const override { return DescribeCombinedSDK("CombinedDisplayAdsSDK", sdks); }

 private:
  static constexpr std::int32_t IMPRESSIONS_BEFORE_PKIT = 2;

  static bool IsPKIT(const std::unique_ptr<IDisplayAdsSDK>& sdk);
  void OnSDKInitialized();
  void Prioritize();

  List sdks;  // the preferred one first
  std::size_t sdks_initialized = 0;
  AdInitDelegate pending_init_delegate;
  std::vector<Subscription> segment_changes;
  std::int32_t impressions_count_this_session = 0;
  bool pkit_shown_this_session = false;
  bool pkit_mediation_enabled = false;
};

}  // namespace game

// The services of offerwalls behind one face. Each answers for its own placement, but one of them shows.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "shop/ads/offerwall/offerwall.h"

namespace game {

class CombinedOfferwallSDK final : public IRewardedOfferwallSDK {
 public:
  using List = std::vector<std::unique_ptr<IRewardedOfferwallSDK>>;

  CombinedOfferwallSDK(List all, IOfferwallRules& rules);  // at least one

  bool OfferwallHasPromo(const std::string& sdk_placement) override;
  void PreparePlacement(const std::string& sdk_placement) override;
  void Initialize(AdInitDelegate on_ready) override;  // calls back for each
  void Dispose() override;
  bool IsAdAvailable(const std::string& sdk_placement) override;
  void DisplayAd(const std::string& sdk_placement, AdSDKImpressionDelegate on_end) override;
  void LifecyclePause(bool paused) override;
  std::string ToString() const override { return DescribeCombinedSDK("CombinedOfferwallSDK", sdks); }

 private:
  IRewardedOfferwallSDK& SDKOf(EnumAdPlacement placement, IRewardedOfferwallSDK& otherwise) const;

  const List sdks;
  IOfferwallRules& rules;
  std::map<EnumAdPlacement, IRewardedOfferwallSDK*> placement_2_sdk_map;
  IRewardedOfferwallSDK* actual_sdk_to_show = nullptr;
};

}  // namespace game

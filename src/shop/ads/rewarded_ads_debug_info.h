// Writes into the save how every placement stands, so that the support can tell why a player sees no advertisements.
#pragma once

#include "save/persistent.h"

namespace game {

class BaseDisplayAdsProvider;
struct ConfRewardedAdsSettings;

class RewardedAdsDebugInfo final : public IPersistent {
 public:
  RewardedAdsDebugInfo(const BaseDisplayAdsProvider& ads, const BaseDisplayAdsProvider& offerwall,
                       const ConfRewardedAdsSettings& conf)
      : ads(ads), offerwall(offerwall), conf(conf) {}

  void Load(DataGame&) override {}
  void Save(DataGame& state) override;

 private:
  const BaseDisplayAdsProvider& ads;
  const BaseDisplayAdsProvider& offerwall;
  const ConfRewardedAdsSettings& conf;
};

}  // namespace game

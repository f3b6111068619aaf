// A chest that pays something for every video, and a prize for the one that fills it.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "common/settled_items.h"
#include "shop/ads/rewards/ads_progressive_reward.h"

namespace game {

class IInventory;
struct ConfAdChestReward;
struct ConfAdChestRewardSpec;
struct ConfRewardedAdsSettings;

class AdsVideoChestReward final : public AdsProgressiveReward {
 public:
  static std::unique_ptr<AdsVideoChestReward> Create(Environment environment);
  explicit AdsVideoChestReward(Environment environment);
  void Init();  // once the save has told the player's test group

  EnumAdPlacement GetAdsPlacement() const override { return EnumAdPlacement::AdChest; }
  SettledItems GenerateReward() override;  // of one video, which it counts; the prize comes second
  bool IsDisabledByABTest() const override { return GetABGroupIndex() == 1; }
  bool HasReward() const override;
  bool TryTakeReward(SettledItems& reward) override;
  void ConsiderWatch();

  // Grants what the video has earned.
  static void HandleImpressionSuccess(const AdShowResult& result, AdsVideoChestReward& chest, IInventory& inventory,
                                      const std::function<void(const SettledItems&)>& on_granted);

  SettledItems GetImpressionRewards() const;  // throws for an empty list
  SettledItems GetLastRewards() const;        // empty: a full chest holds no prize
  SettledItem GetImpressionReward(std::uint32_t index) const;
  SettledItem GetImpressionReward() const { return GetImpressionReward(GetAmount()); }  // of the next video
  const ConfAdChestReward& ResolveConfChestReward(const ConfAdChestRewardSpec& spec) const;

 private:
  const ConfRewardedAdsSettings& ads_conf;
  LimitSwitchAdapter ad_watched_switch;
  std::int32_t ab_group_index = -1;
};

}  // namespace game

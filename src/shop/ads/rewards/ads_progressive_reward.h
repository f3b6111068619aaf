// A reward that fills up step by step in one of the player's limits, and is had for a video.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <utility>

#include "common/settled_items.h"
#include "progression/inventory/limits.h"
#include "shop/ads/ad_impression_log.h"

namespace game {

class ABTesting;
class BaseDisplayAdsProvider;
class Configs;

class AdsProgressiveReward {
 public:
  struct Environment {
    Configs& conf;
    Limits& limits;
    BaseDisplayAdsProvider& ads;
    std::function<std::uint32_t()> time_getter;
    const ABTesting& ab_testing;
  };

  virtual ~AdsProgressiveReward() = default;
  virtual EnumAdPlacement GetAdsPlacement() const = 0;
  virtual SettledItems GenerateReward() = 0;
  virtual bool IsDisabledByABTest() const { return false; }
  virtual bool HasReward() const { return true; }    // false: the maker has left it empty, and nobody is asked to watch
  virtual bool TryTakeReward(SettledItems& reward);  // when it is full; it then begins anew

  std::uint32_t GetTotalAmount() const { return progress.value().GetTotalAmount(); }
  std::uint32_t GetAmount() const;  // within the total, which an update may have lowered
  std::uint32_t IncProgress(std::uint32_t amount) { return progress.value().Inc(std::int32_t(amount)); }
  void ResetProgress() { progress.value().Reset(); }
  float GetProgress() const;  // 0 to 1
  bool ProgressIsReached() const { return GetProgress() == 1; }

  bool IsAvailable() const;  // a video can be shown now
  bool IsUnlocked() const;   // it could, if the service had one
  bool IsUnlockedByLimits() const;
  bool IsUnlockedByCondition() const;
  bool IsAllowedByVideoService() const;
  std::uint32_t GetRemainingLimitsTime() const;  // seconds
  std::int32_t GetABGroupIndex() const;          // in the test of how many advertisements players get
  BaseDisplayAdsProvider& GetAdsProvider() const { return env.ads; }

 protected:
  explicit AdsProgressiveReward(Environment env) : env(std::move(env)) {}
  void Init(EnumLimit progress_limit) { progress.emplace(env.limits, progress_limit, env.time_getter); }

  const Environment env;

 private:
  bool IsEnabled() const { return !IsDisabledByABTest() && HasReward(); }
  EnumAdPlacementStatus CheckLimitations() const;

  std::optional<LimitProgressAdapter> progress;
};

// Tells the log of impressions how far the reward has come with each.
class AdComboProgressiveReward final : public AdImpressionCombo {
 public:
  explicit AdComboProgressiveReward(const AdsProgressiveReward& ad_reward)
      : AdImpressionCombo(ad_reward.GetAdsPlacement()), ad_reward(ad_reward) {}

  Progress GetProgress(const AdShowResult& result) const override;

 private:
  const AdsProgressiveReward& ad_reward;
};

}  // namespace game

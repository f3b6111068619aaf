// A start booster for watching an advertisement, offered on the second and later attempts at a level.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "engine/scene/scene_object.h"
#include "match3/sim/rules/booster.h"
#include "progression/inventory/limits.h"
#include "ui/place.h"

namespace game {

class ABTesting;
class M3Boosters;
class RewardedAdsProvider;
struct AdShowResult;
struct ConfRewardedAdsSettings;

// UIAdFreeBoosterWidget is the card that offers the booster. The player's limits count which booster comes next, how
// often, and whether one comes at all.
class UIAdFreeBoosterWidget {
 public:
  using OnWon = std::function<void(const ItemAmount& booster, SceneObject* icon)>;

  // Environment may lack advertisements, stock and tests.
  struct Environment {
    RewardedAdsProvider* ads = nullptr;
    Limits* limits = nullptr;
    std::function<std::uint32_t()> time_getter;
    const ConfRewardedAdsSettings* ads_conf = nullptr;
    OnWon on_ad_impression_success;
    M3Boosters* m3_boosters = nullptr;
    std::function<bool(std::uint32_t)> has_slot;      // of a booster; none: all have
    std::function<bool(std::uint32_t)> comes_anyway;  // without the video: its slot has it endless, or burning
    const ABTesting* ab_testing = nullptr;
    std::uint32_t m3_level_attempt = 0;  // 0: the first
  };

  void Init(SceneObject& root, Environment environment);
  bool IsShown() const { return root && root->IsActive(); }
  bool CanShowWidget() const;
  void OnAdImpressionComplete(const AdShowResult& result);

 private:
  void WatchAd();
  ItemAmount GetCurrentBooster() const;
  void InitBoosterSlot();
  void SendImpressionCompleteAnalyticsEvent(const AdShowResult& result) const;
  void IncProgress();
  std::int64_t GetSumBonuses() const;
  std::int32_t GetABGroupIndex() const;
  static EnumLimit GetLimitFreeBoosterCooldown(std::int32_t group);
  Place Card(std::string_view path) const;

  Environment env;
  Place root;
  ItemAmount booster;
  std::optional<LimitProgressAdapter> boosters_sequence_progress, m3lives_spent_progress;
};

// The bubble that warns of its loss.
class UIRejectFreeBoosterPopup {
 public:
  UIRejectFreeBoosterPopup(SceneObject& root, const M3Booster& booster, std::function<void()> on_close);

  void Close();

 private:
  // The bubble and its button outlive this object.
  static void FadeOut(SceneObject& bubble);
  static void OnBackClick(SceneObject& bubble, const std::function<void()>& on_close);

  Place root;
};

}  // namespace game

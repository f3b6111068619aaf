/*
 * Decides from two limits and an unlock condition whether a placement may show a video, and counts
 * the watched ones in those same limits. The placement's spec names the limits, and the two key
 * helpers turn it into the keys that checking, timing and counting share. A change of test group
 * rebuilds the specs, so they are looked up anew on each call.
 */
#include "shop/ads/video/video_ads_accounting.h"

#include <algorithm>
#include <utility>

#include "analytics/ab_testing.h"
#include "progression/inventory/limits.h"
#include "script/runtime/conditions.h"

namespace game {
namespace {

// The type is part of the key, so two placements with the same pacing limit still count apart. The
// capping key has 0 there, so placements that name the same capping limit share one count.
LimitId PacingKey(const AdPlacementSpec& spec) {
  return {spec.pacing_limit, std::uint32_t(spec.type)};
}

LimitId CappingKey(const AdPlacementSpec& spec) {
  return {spec.capping_limit, 0};
}

}  // namespace

VideoAdsAccounting::VideoAdsAccounting(const ConfRewardedAdsSettings& conf, Limits& limits,
                                       std::function<std::uint32_t()> GetTimeStamp, ABTesting& ab_testing)
    : limits(limits), GetTimeStamp(std::move(GetTimeStamp)), placements_specs(conf, ab_testing) {
  group_changed = ab_testing.OnDebugTestGroupChanged.Subscribe(
      [this, &conf, &ab_testing](const ABTesting::ABTest&) { placements_specs = AdPlacementsSpecs(conf, ab_testing); });
}

bool VideoAdsAccounting::IsReached(const LimitId& key) const {
  // An empty key means that the placement has no such limit, so it is never reached.
  return !key.IsEmpty() && limits.IsMax(key);
}

EnumAdPlacementStatus VideoAdsAccounting::CheckLimitations(EnumAdPlacement placement) {
  using enum EnumAdPlacementStatus;
  const AdPlacementSpec spec = GetSpec(placement);
  if (!spec.IsValid()) return SysBadPlacement;
  // Pacing is checked first, so a placement held by both limits reports CooldownPacing.
  if (IsReached(PacingKey(spec))) return CooldownPacing;
  if (IsReached(CappingKey(spec))) return CooldownCapping;
  return CheckVEXACondition(spec.unlock_condition) ? OK : LockedByCondition;
}

std::uint32_t VideoAdsAccounting::GetRemainingLimitsTime(EnumAdPlacement placement) {
  const AdPlacementSpec spec = GetSpec(placement);
  if (!spec.IsValid()) return 0;
  // Both limits must lapse before the placement is free: with 40 seconds of pacing and 3600 of
  // capping left, the answer is 3600. It is 0 when neither is reached.
  std::uint32_t longest = 0;
  for (const LimitId& key : {PacingKey(spec), CappingKey(spec)})
    if (IsReached(key)) longest = std::max(longest, limits.GetSecondsBeforeExpired(key, GetTimeStamp()));
  return longest;
}

void VideoAdsAccounting::TrackImpression(EnumAdPlacement placement) {
  const AdPlacementSpec spec = GetSpec(placement);
  if (!spec.IsValid()) return;
  for (const LimitId& key : {PacingKey(spec), CappingKey(spec)})
    if (!key.IsEmpty()) limits.IncIfNotMax(key, GetTimeStamp());
}

}  // namespace game

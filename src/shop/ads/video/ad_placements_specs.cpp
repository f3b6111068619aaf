/*
 * Lays the variant of the player's test group over the usual settings of each placement. Both Find
 * methods search a list built on first use, so a later change of group shows only after
 * RefreshSpecs. They return copies, which outlast a rebuild.
 */
#include "shop/ads/video/ad_placements_specs.h"

#include <algorithm>
#include <utility>

#include "analytics/ab_testing.h"
#include "script/runtime/task_manager.h"

namespace game {

AdPlacementSpec AdPlacementsSpecs::Find(EnumAdPlacement placement) {
  if (placements.empty()) RefreshSpecs();
  const auto found = std::ranges::find(placements, placement, &AdPlacementSpec::type);
  return found != placements.end() ? *found : AdPlacementSpec();
}

// If several placements share a name, the first in the configuration wins.
AdPlacementSpec AdPlacementsSpecs::Find(const std::string& sdk_placement) {
  if (placements.empty()) RefreshSpecs();
  const auto found = std::ranges::find(placements, sdk_placement, &AdPlacementSpec::sdk_placement);
  return found != placements.end() ? *found : AdPlacementSpec();
}

void AdPlacementsSpecs::RefreshSpecs() {
  placements.clear();
  for (const ConfRewardedAdBehaviour& behaviour : conf->placements)
    placements.push_back(ResolvePlacementSpec(behaviour));
}

AdPlacementSpec AdPlacementsSpecs::ResolvePlacementSpec(const ConfRewardedAdBehaviour& behaviour) const {
  const ConfRewardedAdPlacementSpec& usual = behaviour.spec;
  AdPlacementSpec spec{behaviour.placement, usual.sdk_placement, usual.pacing_limit, usual.capping_limit,
                       usual.unlock_condition};
  const std::int32_t group = behaviour.ab_test != 0 ? ab_testing->GetGroupFromConf(behaviour.ab_test) : -1;
  // With 2 variants, group 2 ends here and keeps the usual settings, with ab_group_idx still at
  // -1.
  if (group < 0 || std::cmp_greater_equal(group, behaviour.ab_specs.size())) return spec;

  const ConfRewardedAdPlacementSpec& variant = behaviour.ab_specs[std::size_t(group)];
  spec.ab_group_idx = group;
  spec.sdk_placement = variant.sdk_placement;  // also an empty one: this group has no videos here
  // An unset limit or condition in the variant means "as usual", so a group can replace these but
  // not switch them off.
  if (variant.pacing_limit != EnumLimit::none) spec.pacing_limit = variant.pacing_limit;
  if (variant.capping_limit != EnumLimit::none) spec.capping_limit = variant.capping_limit;
  if (!VEXAExtensions::IsEmpty(variant.unlock_condition)) spec.unlock_condition = variant.unlock_condition;
  return spec;
}

}  // namespace game

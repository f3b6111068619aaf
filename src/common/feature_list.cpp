/*
 * Keeps a map from each feature to its record and decides at every question anew, so a changed
 * tester flag or group counts at once. If an entry has A/B tests, the first of them decides and
 * the entry's own state is ignored. The map points into the given list, so UpdateFromConfig must
 * run again once that list changes.
 */
#include "common/feature_list.h"

#include <algorithm>
#include <string>
#include <utility>

#include "core/log.h"

namespace game {

FeatureList::FeatureList(const ConfGlobalFeatureList& list, IsQA is_qa, GetGroup get_group)
    : is_qa(std::move(is_qa)), get_group(std::move(get_group)) {
  UpdateFromConfig(list);
}

void FeatureList::UpdateFromConfig(const ConfGlobalFeatureList& list) {
  feature2conf.clear();
  for (const ConfFeatureList& entry : list.features)
    if (!feature2conf.emplace(entry.feature, &entry).second)  // the first counts
      Log::Error("The feature " + std::to_string(std::int32_t(entry.feature)) + " is listed twice");
}

bool FeatureList::IsEnable(EnumFeature feature) const {
  const auto found = feature2conf.find(feature);
  if (found == feature2conf.end()) return false;
  const ConfFeatureList& entry = *found->second;
  return entry.ab_test.empty() ? IsEnableByState(entry.state) : IsEnableByABTest(entry);
}

bool FeatureList::IsEnableByABTest(const ConfFeatureList& entry) const {
  const ConfFeatureListABTest& test = entry.ab_test.front();
  // With group_index {2, 3}, group 3 gets state_for_group and group 1 state_for_other. Either may
  // again be QA or OFF_QA.
  const bool is_in_group = std::ranges::count(test.group_index, get_group(test.ab_test)) > 0;
  return IsEnableByState(is_in_group ? test.state_for_group : test.state_for_other);
}

bool FeatureList::IsEnableByState(EnumFeatureState state) const {
  switch (state) {
    case EnumFeatureState::ON: return true;
    case EnumFeatureState::OFF_QA: return !is_qa();
    case EnumFeatureState::QA: return is_qa();
    default: return false;
  }
}

}  // namespace game

// FeatureList answers whether an optional behaviour of the client is on: for everybody, for QA testers only, for
// everybody else, or for the groups of an A/B test.
#pragma once

#include <cstdint>
#include <functional>
#include <map>

#include "records/settings/features.h"

namespace game {

class FeatureList {
 public:
  using IsQA = std::function<bool()>;
  using GetGroup = std::function<std::int32_t(std::uint32_t ab_test)>;

  // FeatureList borrows its records from the configuration store.
  FeatureList(const ConfGlobalFeatureList& list, IsQA is_qa, GetGroup get_group);

  void UpdateFromConfig(const ConfGlobalFeatureList& list);  // of one that is listed twice the first counts
  bool IsEnable(EnumFeature feature) const;                  // one that isn't listed is off
  bool IsEnableByABTest(const ConfFeatureList& entry) const;
  bool IsEnableByState(EnumFeatureState state) const;

 private:
  std::map<EnumFeature, const ConfFeatureList*> feature2conf;
  IsQA is_qa;
  GetGroup get_group;
};

}  // namespace game

#include <algorithm>
#include <set>

#include "records/enum_names.h"
#include "records/progression/stories.h"
#include "records/settings/features.h"
#include "records/shared/limits.h"
#include "save/content_rules/rules.h"

namespace game {
namespace {

// The game would go by the first.
template <class Entry, class Kind>
void RefuseTwice(const ConfBase& record, const std::vector<Entry>& entries, Kind Entry::*kind, const Refuse& refuse) {
  std::set<Kind> met;
  for (const Entry& entry : entries)
    if (!met.insert(entry.*kind).second)
      refuse(record, "lists " + std::string(ToEnumName<Kind>(std::int32_t(entry.*kind))) + " twice");
}

// The game stops where it needs a kind that these lists lack.
template <class Entry, class Kind>
void RequireAll(const ConfBase& record, const std::vector<Entry>& entries, Kind Entry::*kind, const Refuse& refuse) {
  for (const EnumItem& item : tableOf(Kind()))
    if (item.name != "none" && std::ranges::find(entries, Kind(item.value), kind) == entries.end())
      refuse(record, "has no " + std::string(item.name));
}

}  // namespace

void CheckSettings(Configs& content, const Refuse& refuse) {
  content.Foreach<ConfGlobalFeatureList>([&](const ConfGlobalFeatureList& record) {
    RefuseTwice(record, record.features, &ConfFeatureList::feature, refuse);
  });
  content.Foreach<ConfLimits>([&](const ConfLimits& record) {
    RefuseTwice(record, record.items, &ConfLimit::id, refuse);
    RequireAll(record, record.items, &ConfLimit::id, refuse);
  });
  content.Foreach<ConfQuestTaskActions>([&](const ConfQuestTaskActions& record) {
    RequireAll(record, record.actions, &ConfQuestTaskActionDecl::kind, refuse);
  });
}

}  // namespace game

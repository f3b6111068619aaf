#include <algorithm>

#include "records/progression/stories.h"
#include "records/settings/features.h"
#include "records/shared/limits.h"
#include "save/content_rules/rules.h"

namespace game {
namespace {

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
    RefuseTwice(record, "features", record.features, &ConfFeatureList::feature, refuse);
  });
  content.Foreach<ConfLimits>([&](const ConfLimits& record) {
    RefuseTwice(record, "items", record.items, &ConfLimit::id, refuse);
    RequireAll(record, record.items, &ConfLimit::id, refuse);
  });
  content.Foreach<ConfQuestTaskActions>([&](const ConfQuestTaskActions& record) {
    RequireAll(record, record.actions, &ConfQuestTaskActionDecl::kind, refuse);
  });
}

}  // namespace game

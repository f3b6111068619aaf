#include "records/progression/stories.h"
#include "records/settings/features.h"
#include "records/shared/limits.h"
#include "save/content_rules/rules.h"

namespace game {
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

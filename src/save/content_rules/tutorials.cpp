#include "records/progression/tutorials.h"

#include "records/match3/levels.h"
#include "records/shared/contextual_tutorials.h"
#include "save/content_rules/rules.h"

namespace game {

void CheckTutorials(Configs& content, const Refuse& refuse) {
  content.Foreach<ConfContextualTutorials>([&](const ConfContextualTutorials& record) {
    for (const auto* const list : {&record.tutorials, &record.m3_tutorials})
      for (const ConfContextualTutorial& entry : *list)
        RequireClass<ProtoTutorial>(content, record, "tutorials", entry.tutorial_id, refuse);
  });
  content.Foreach<M3ConfLevel>([&](const M3ConfLevel& level) {
    for (const M3ConfTutorialPreset& preset : level.tutorial)
      RequireClass<ProtoTutorial>(content, level, "tutorial", preset.proto_id, refuse);
  });
}

}  // namespace game

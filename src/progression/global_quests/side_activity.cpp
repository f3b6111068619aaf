#include "common/side_activities.h"
#include "progression/global_quests/global_quest_system.h"
#include "records/progression/global_quests.h"
#include "save/saved_rows.h"

namespace game {

SideActivity MakeSideActivity(GlobalQuestSystem& quests) {
  return {
      .name = "global quests",
      .saved = {{&quests,
                 {Rows<&DataGame::global_quests, NAMES<ConfGlobalQuest, &DataGlobalQuest::proto_id>>(),
                  NumberedRows<&DataGame::global_quest_tasks, NAMES<ConfGlobalQuest, &DataGlobalQuestTask::quest_id>>(),
                  Rows<&DataGame::global_quest_sequences,
                       NAMES<ConfGlobalQuestSequence, &DataGlobalQuestSequence::proto_id>>()}}},
      .check = [&quests](const SideActivityFrame&) { quests.Tick(); },
      .followers = [&quests](const M3GameSession&) { return LevelFollowers{&quests}; }};
}

}  // namespace game

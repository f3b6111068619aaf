#include "common/side_activities.h"
#include "progression/global_quests/global_quest_system.h"
#include "save/saved_rows.h"

namespace game {

SideActivity MakeSideActivity(GlobalQuestSystem& quests) {
  return {.name = "global quests",
          .saved = {Saved<&DataGame::global_quests, &DataGame::global_quest_tasks, &DataGame::global_quest_sequences>(
              quests)},
          .followers = [&quests](const M3GameSession&) { return LevelFollowers{&quests}; }};
}

}  // namespace game

#include "common/side_activities.h"
#include "progression/global_quests/global_quest_extensions.h"
#include "progression/global_quests/global_quest_system.h"
#include "records/progression/global_quests.h"
#include "save/saved_rows.h"

namespace game {
namespace {

bool IsThere(std::uint32_t quest_id) {
  return GlobalQuestExtensions::QuestExists(*G::self->conf, quest_id);
}
constexpr auto HasItsQuest = [](const DataGlobalQuest& row) { return IsThere(row.proto_id); };
constexpr auto BelongsToAQuest = [](const DataGlobalQuestTask& row) { return IsThere(row.quest_id); };

}  // namespace

SideActivity MakeSideActivity(GlobalQuestSystem& quests) {
  return {
      .name = "global quests",
      .saved = {{&quests,
                 {Rows<&DataGame::global_quests, HasItsQuest>(), Rows<&DataGame::global_quest_tasks, BelongsToAQuest>(),
                  Rows<&DataGame::global_quest_sequences,
                       kNames<ConfGlobalQuestSequence, &DataGlobalQuestSequence::proto_id>>()}}},
      .check = [&quests](const SideActivityFrame&) { quests.Tick(); },
      .followers = [&quests](const M3GameSession&) { return LevelFollowers{&quests}; }};
}

}  // namespace game

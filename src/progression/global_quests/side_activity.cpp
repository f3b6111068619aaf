#include "common/side_activities.h"
#include "progression/global_quests/global_quest_system.h"
#include "records/progression/global_quests.h"
#include "save/saved_rows.h"

namespace game {
namespace {

// A quest without tasks would count as done.
bool HasTasks(std::uint32_t quest_id) {
  const auto* const quest = G::self->conf->Find<ConfGlobalQuest>(quest_id);
  return quest && !quest->tasks.empty();
}
constexpr auto HasItsQuest = [](const DataGlobalQuest& row) { return HasTasks(row.proto_id); };
constexpr auto BelongsToAQuest = [](const DataGlobalQuestTask& row) { return HasTasks(row.quest_id); };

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

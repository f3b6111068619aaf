#include "common/side_activities.h"
#include "progression/global_quests/global_quest_system.h"

namespace game {

SideActivity MakeSideActivity(GlobalQuestSystem& quests) {
  return {.name = "global quests", .followers = [&quests](const M3GameSession&) { return LevelFollowers{&quests}; }};
}

}  // namespace game

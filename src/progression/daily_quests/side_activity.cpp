#include "common/side_activities.h"
#include "progression/daily_quests/daily_quest_system.h"

namespace game {

SideActivity MakeSideActivity(DailyQuestSystem& quests) {
  return {.name = "daily quests", .followers = [&quests](const M3GameSession&) { return LevelFollowers{&quests}; }};
}

}  // namespace game

/*
 * Points the bar's data at the system's current quest, and again on each start or restore, before
 * its own listeners hear of it.
 */
#include "progression/daily_quests/quest_progress_data.h"

#include "progression/daily_quests/daily_quest_system.h"

namespace game {

QuestProgressDataQuestAnimation::QuestProgressDataQuestAnimation(DailyQuestSystem& system) {
  quest = system.current_quest;
  const auto follow = [this, &system] {
    quest = system.current_quest;
    OnQuestStart();
  };
  on_start = system.OnQuestStart.Subscribe(follow);
  on_restored = system.OnQuestRestored.Subscribe(follow);
}

}  // namespace game

// DailyQuestActivity announces each quest of the day once, explains the first, and lets the HUD show what was achieved.
#pragma once

#include "world/idle/activities/script_game_activity.h"

namespace game {

class DailyQuestActivity final : public ScriptGameActivity {
 public:
  DailyQuestActivity();

 private:
  class GameModeIsStoryManagedGuard;
  class ActivityRoutine;
};

}  // namespace game

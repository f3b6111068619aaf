// The battle pass's turn between levels.
#pragma once

#include "world/idle/activities/script_game_activity.h"

namespace game {

class BattlePassActivity final : public ScriptGameActivity {
 public:
  BattlePassActivity() : ScriptGameActivity("BattlePassActivity") {}  // stub: a season's intro, reminders and ending
};

}  // namespace game

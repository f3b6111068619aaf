// BattlePassActivity leads the player through the seasons while the house is quiet: the welcome, the opening scene and
// the lesson; news of rewards and tasks; a reminder near the end; and the ending. Each step shows one thing at most,
// and what was shown is saved, so that none comes twice.
#pragma once

#include "world/idle/activities/script_game_activity.h"

namespace game {

class BattlePass;

class BattlePassActivity final : public ScriptGameActivity {
 public:
  BattlePassActivity();

 private:
  class GameModeIsStoryManagedGuard;
  class ActivityRoutine;

  static BattlePass* FindCurrent();
  static bool CheckBPStoryLock(BattlePass& season);

  // These are done once in a run of the program.
  inline static bool hide_outdated_initial_decor = true;
  inline static bool show_story_lock_wnd = true;
};

}  // namespace game

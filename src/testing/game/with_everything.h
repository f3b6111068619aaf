// WithEverything is a player to whom all comes that the game has beside the story, with events that need no server.
#pragma once

#include "engine/device/preferences.h"
#include "testing/game/game_state.h"

namespace game {

inline GameState WithEverything(int level) {
  return {.level = level,
          .gets_gifts = true,
          .has_win_streaks = true,
          .has_daily_quests = true,
          .has_battle_pass = true,
          .has_mini_events = true,
          .before_start = [](PlayedGame&) { Preferences::Get().Delete("GvntScheduleDemo_CurrentBP"); }};
}

}  // namespace game

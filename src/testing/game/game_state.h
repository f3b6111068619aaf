// GameState says where the rig puts a player: how far they are, what they own, and what the world around them is like.
// Named states are in testing/visits, where tests and tools/visit find them.
#pragma once

#include <cstdint>
#include <functional>
#include <limits>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "records/progression/rewards_enums.h"
#include "records/progression/stock_enums.h"

namespace game {

class PlayedGame;

struct GameState {
  static constexpr int WHOLE_STORY = std::numeric_limits<int>::max();

  std::string name;
  std::string about;  // one line for the list of visits

  int level = 1;  // the next to be played
  std::vector<std::pair<EnumStock, std::int64_t>> stock;
  std::optional<int> tasks_done;  // of the story, up to WHOLE_STORY; none: as many as fit the level
  std::int64_t date = 0;          // seconds after RunningGame::FIRST_DAY
  bool is_new_game = false;       // nothing is prepared or waited for: it begins as Play leaves the title screen
  bool knows_everything = false;  // no lesson is shown
  bool gets_gifts = false;        // daily and absence rewards come, and change the stock; a new game always gets them
  bool with_server = false;       // the tests' gateway
  bool has_win_streaks = false;   // they welcome the player, and levels begin with more; a new game always has them
  bool has_daily_quests = false;  // they start, and change the stock; a new game always has them
  bool has_battle_pass = false;   // the seasons come; a new game always has them
  bool has_mini_events = false;   // the same of mini-events
  bool has_offers = false;        // special offers come by themselves; a new game always has them
  EnumLanguage language = EnumLanguage::ru;

  std::function<void(PlayedGame&)> before_start;  // settings, preferences, the gateway's services
  std::function<void(PlayedGame&)> prepare;       // at the title screen of a first run, which is then saved and left
  std::function<void(PlayedGame&)> lead;          // from the house to what a visit shows; tests go their own way
};

}  // namespace game

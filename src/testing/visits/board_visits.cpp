#include "testing/game/played_game.h"
#include "testing/visits/visits.h"

namespace game {

void AddBoardVisits(Visits& visits) {
  const auto open_level = [](PlayedGame& game) { game.OpenLevel(); };
  visits.push_back({.name = "piece_lesson", .about = "a new piece is explained", .level = 43, .lead = open_level});
  visits.push_back(
      {.name = "zones", .about = "a board in two zones", .level = 34, .knows_everything = true, .lead = open_level});
}

}  // namespace game

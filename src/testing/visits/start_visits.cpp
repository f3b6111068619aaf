#include "testing/game/played_game.h"
#include "testing/visits/visits.h"

namespace game {

void AddStartVisits(Visits& visits) {
  visits.push_back({.name = "new_game", .about = "the very beginning", .is_new_game = true});
  visits.push_back({.name = "level",
                    .about = "a board, with coins and every lesson learnt",
                    .level = 12,
                    .stock = {{EnumStock::MONEY, 5000}},
                    .knows_everything = true,
                    .lead = [](PlayedGame& game) { game.OpenLevel(); }});
  visits.push_back({.name = "online", .about = "the house, with a server", .level = 5, .with_server = true});
}

}  // namespace game

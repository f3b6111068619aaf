// For tests: the game from its play button on, with the packed content and its scripts, on the test's clock.
#pragma once

#include "common/g.h"
#include "engine/base/task.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/session/game_session.h"
#include "progression/inventory/inventory.h"
#include "testing/test_windows.h"

namespace game {

class PlayedGame : public TestUi {
 public:
  PlayedGame();
  ~PlayedGame();

  GameModeM3& mode() const;
  IInventory& inventory() const { return *G::self->player_inventory; }
  std::int64_t Has(EnumStock item) const { return inventory().GetTotalAmount(item); }

  void OpenLevel();                                             // from the play button to the board
  void MakeMove();                                              // the first that the board hints at
  bool PlayToTheEnd(int moves = 200);                           // until the level is decided
  bool WaitFor(const std::string& window, float seconds = 30);  // by its layout's root

  std::vector<GameModeM3::Event> steps;  // of the way through levels
  std::uint32_t now = 1000000;

 private:
  void CreateManagers();
};

}  // namespace game

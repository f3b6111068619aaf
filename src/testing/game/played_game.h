// The rig for the whole game: the real root and the packed content, begun from a state, and played as a person would.
//
//   PlayedGame game({.level = 12, .stock = {{EnumStock::MONEY, 5000}}});  // or PlayedGame game("clubs");
//   game.WinLevel();
//   game.Kill();
//   game.ComeHome();
//   EXPECT_EQ(game.Has(EnumStock::M3_STAR), 1);
//
// The test fails on every error in the log that it has not expected. An action that can't be done throws, and says
// which windows are open.
#pragma once

#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "match3/mode/game_mode_m3.h"
#include "match3/session/game_session.h"
#include "progression/inventory/inventory.h"
#include "testing/game/game_state.h"
#include "testing/game/running_game.h"
#include "testing/gateway/gateway.h"

namespace game {

class PlayedGame : public RunningGame {
 public:
  // Ends as the house has been entered; what comes unasked there is still to come.
  explicit PlayedGame(GameState state = {});
  explicit PlayedGame(const char* state_name);
  ~PlayedGame() override;

  GameModeM3& mode() const;
  IInventory& inventory() const { return *G::self->player_inventory; }
  std::int64_t Has(EnumStock item) const { return inventory().GetTotalAmount(item); }
  std::string Debts() const;  // the items of which there is less than none
  int level() const;
  int LevelsCount() const;  // different ones; those that follow repeat them

  // The game ends, stays away for so many seconds, and is started and played into the house.
  void Restart(std::int64_t seconds_away = 0);
  void Kill(std::int64_t seconds_away = 0);
  std::function<void(Configs&)> update;  // what the maker has changed for all further starts

  // ChooseGame answers the question which of the player's two games goes on: this device's, or the other one. The game
  // then begins anew if the servers agree.
  void ChooseGame(bool is_own);
  std::function<bool()> keeps_own_game;  // answers it whenever it comes; without it, the tests do

  // Windows
  bool WaitFor(const std::string& window,
               float seconds = 30);  // by its registered name, until it stands still
  template <class Window>
  Window& Await(float seconds = 30) {
    Require(StepUntil([] { return UI::Find<Window>() != nullptr; }, seconds), "A window does not come");
    Step(1.5f);
    Require(UI::Find<Window>() != nullptr, "A window has gone by itself");
    return *UI::Find<Window>();
  }
  // A tap, as soon as it is shown and input is free. The top window is searched first, at any depth.
  void Press(std::string_view path, float seconds = 10);
  void TapAnything();  // where the top window says that a tap goes on
  // Dismisses whatever comes, with the back key and taps beside it, until the house has been quiet for a while.
  void ComeHome();
  bool ComeHomeUnless(const std::function<bool()>& happens);  // false: it has happened
  bool IsAtHome() const;
  std::string OpenWindows() const;  // their names, the top one last

  // Levels
  void SkipBonusLevels();              // until the next start
  Vec2 CellPoint(int x, int y) const;  // of the board, on the screen
  void OpenLevel();                    // from the play button to the board
  void EnterLevel();                   // from the window before it
  void MakeMove();                     // the best that the board hints at
  bool PlayToTheEnd(int moves = 200);  // until the level is decided
  void WinOnBoard();                   // a move, and then the goals count as reached; ends at the victory window
  void WinLevel();                     // from the house until the house is entered again
  void WinOpenLevel();                 // from the board
  void LoseLevel();                    // the same

  void ExpectError(std::string part_of_text) { expected_errors.push_back(std::move(part_of_text)); }
  std::vector<const LogEvent*> UnexpectedErrors() const;  // so far; each fails the test as the game goes
  void Require(bool holds, const std::string& otherwise) const;

  Gateway gateway;                       // the game knows it only in a state with a server
  std::vector<GameModeM3::Event> steps;  // of the way through levels
  std::set<std::string> windows_seen;    // by their registered names
  float patience = 1;                    // for so many seconds ComeHome leaves what comes

 private:
  void OnFrame(double seconds) override;
  void Prepare(const GameState& state);
  void StartAndPlay();
  void AwaitTitleScreen();
  void PressPlay();
  void ReachGoals();
  bool TryToPress(std::string_view path, float seconds);
  void LeaveLevelWindows();
  SceneObject* FindShown(std::string_view path) const;
  SceneObject* FindWayOut() const;
  void Dismiss(int attempt);

  const bool gets_gifts, has_daily_quests, has_battle_pass, has_win_streaks, has_mini_events, has_offers;
  std::vector<std::string> expected_errors;
};

}  // namespace game

// Somebody who tries whatever they have not tried yet, wins and loses levels, closes the game or has it killed, and
// comes back hours or days later. The diary tells what they did, for when something goes wrong.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/random.h"
#include "testing/game/played_game.h"
#include "testing/game/random_releases.h"
#include "testing/game/winnings.h"

namespace engine {
class Selectable;
}

namespace game {

class RandomPlayer {
 public:
  RandomPlayer(PlayedGame& game, int seed) : game(game), random(seed) {}

  void PlayForADay();  // and is away until the next; with lying servers, also when the game stands still

  std::optional<RandomReleases> releases;  // one comes every few days
  void JoinOnOtherDevice();                // and change between the two from then on, in a state WithOtherDevice

  std::string Diary(std::size_t most = 60) const;  // its last lines, and the first error after its own

 private:
  void DoSomething();
  void LookAround();
  void TouchAnything();
  bool TryAControl();
  void PlayALevel();
  void TryTheBoardsControls();
  void GoAway();
  void LookAway();
  void ComeBack(bool is_killed, std::int64_t seconds);
  void Start(bool after_a_kill, std::int64_t seconds_away);
  void CheckWinnings(Winnings::Kept which);
  DataGame GameAtServers() const;
  void TellServers(bool is_killed);
  void TakeOtherDevice();
  bool KeepsOwnGame();
  void StartAgain(const std::string& problem);
  void CheckStock();
  void CheckIcons();
  Selectable* LeastTriedControl();
  Vec2 SomePoint();
  void Write(std::string what);
  bool OneIn(int times) { return random.Range(0, times) == 0; }

  PlayedGame& game;
  Random random;
  std::map<std::string, int> tries;  // by the controls' paths
  std::vector<std::string> diary;
  std::size_t errors_seen = 0;
  Winnings won;              // at the last start
  bool is_starting = false;  // the last start has led nowhere yet
  Winnings::Kept kept{};     // over this start

  bool has_other_device = false;
  Winnings won_there;  // on the device that lies aside
  Winnings::Kept kept_there{};
  std::optional<Winnings> told;  // to the servers, as far as they must know
};

}  // namespace game

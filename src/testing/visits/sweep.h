// Sweep plays on after each of the maker's possible releases: it changes one thing in the records that a visit uses,
// starts the game with them, opens the visit, goes home, wins a level and starts again, also days later. It tells when
// the game stops, and what is lost to the player against the same play without the change. Each window that the story
// can do without fails once.
//
//   Sweep sweep;
//   sweep.Run({FindVisit("regatta")}, 20);  // trials, evenly spread over all that there are
//   sweep.Run(FindVisit("regatta"), {"@royal_regatta stages emptied later"});  // for who has been there before
//   sweep.Run(FindVisit("regatta"), {"UIRegatta fails"});
//   EXPECT_EQ(sweep.stops() + sweep.losses(), 0);  // they have been printed
#pragma once

#include <atomic>
#include <map>
#include <span>
#include <string>
#include <vector>

#include "testing/game/played_game.h"
#include "testing/visits/copies.h"
#include "testing/visits/sights.h"
#include "testing/visits/sweep_plan.h"

namespace game {

class Sweep {
 public:
  explicit Sweep(std::string seed = "") : seed(std::move(seed)) {}

  void Run(const std::vector<GameState>& visits, std::size_t most_trials, int at_once = 1);
  void Run(const GameState& visit, const std::vector<std::string>& changes);

  int changes() const { return notes->changes; }
  int stops() const { return notes->stops; }
  int losses() const { return notes->losses; }

 private:
  using Changes = std::span<const std::string>;
  enum class Player { New, Returning };
  struct Notes {
    std::atomic<int> changes, stops, losses;
    std::atomic<bool> has_failed[1 << 14];  // windows, by their names' hashes
  };

  void Explore(const GameState& visit, const std::function<void(SweepPlan::Use, std::int32_t record)>& note);
  bool IsToFail(const std::string& window);
  const Sights& Usual(PlayedGame& game, const GameState& visit, Player player);
  void Try(PlayedGame& game, const GameState& visit, Changes changes, Player player);
  Sights Play(PlayedGame& game, const GameState& visit, Changes changes, Player player);
  void Tell(const GameState& visit, const std::string& change, const std::string& loss);

  const ScratchFolder folder;
  std::map<std::pair<std::string, Player>, Sights> usual_;
  const std::string seed;  // another one chooses other changes
  const SharedByCopies<Notes> notes;
};

}  // namespace game

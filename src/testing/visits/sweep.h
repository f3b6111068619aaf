// Sweep plays on after each of the maker's possible releases: it changes one thing in the records that a visit uses,
// starts the game with them, opens the visit, goes home, wins a level and starts again. It tells when the game stops or
// stays locked, or when a start takes something from the player. The rest of the log is for the maker.
//
//   Sweep sweep;
//   sweep.Run({FindVisit("regatta")}, 20);  // changes, evenly spread over all that there are
//   sweep.Run(FindVisit("regatta"), {"@regatta stages emptied"});
//   EXPECT_EQ(sweep.faults(), 0);           // they have been printed
#pragma once

#include <atomic>
#include <string>
#include <vector>

#include "testing/game/played_game.h"
#include "testing/visits/copies.h"
#include "testing/visits/sweep_plan.h"

namespace game {

class Sweep {
 public:
  explicit Sweep(std::string seed = "") : seed_(std::move(seed)) {}

  void Run(const std::vector<GameState>& visits, std::size_t most_changes, int at_once = 1);
  void Run(const GameState& visit, const std::vector<std::string>& changes);

  int changes() const { return notes_->changes; }
  int faults() const { return notes_->faults; }

 private:
  struct Notes {
    std::atomic<int> changes, faults;
  };

  void Explore(const GameState& visit, const std::function<void(SweepPlan::Use, std::int32_t record)>& note);
  void Try(PlayedGame& game, const GameState& visit, const std::string& change);
  void Play(PlayedGame& game, const GameState& visit, const std::string& change);
  void Tell(const std::string& name, const std::string& fault);

  const std::string seed_;  // another one chooses other changes
  const SharedByCopies<Notes> notes_;
};

}  // namespace game

// SweepPlan says which visit plays which change. Each change is played once, by the visit that has most to do with its
// record; of those that differ only by the record or by the place in a list, one stands for all.
//
//   SweepPlan plan(visits);
//   plan.Note(i, SweepPlan::Use::InVisit, record);  // in whatever copy of the game
//   for (const SweepPlan::Trial& changes : plan.TrialsFor(i, configs, "seed"))
#pragma once

#include <atomic>
#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "save/configs.h"
#include "testing/game/game_state.h"
#include "testing/visits/copies.h"

namespace game {

class SweepPlan {
 public:
  enum class Use : std::uint8_t { None, AtStart, InVisit };
  using Trial = std::vector<std::string>;  // changes that are played together

  explicit SweepPlan(const std::vector<GameState>& visits);

  // Records are known by their places in the configuration.
  void Note(std::size_t visit, Use use, std::int32_t record);

  // Another seed lets other changes stand for their likes. Levels and chapters stay as they are: nobody gets past a
  // broken one.
  std::vector<Trial> TrialsFor(std::size_t visit, Configs& content, const std::string& seed) const;

 private:
  static constexpr std::size_t MOST_VISITS = 1 << 10, MOST_RECORDS = 1 << 13;
  struct Uses {
    std::atomic<Use> by[MOST_VISITS][MOST_RECORDS];
  };

  // For each record the visit that has most to do with it: one that is named like it, or else the one that opens it
  // with the fewest others. Nobody uses some.
  std::vector<std::optional<std::size_t>> MostConcerned(Configs& content) const;

  std::vector<std::set<std::string>> words_;  // of the visits' names
  const SharedByCopies<Uses> uses;
};

}  // namespace game

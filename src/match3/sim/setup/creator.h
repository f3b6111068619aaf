// Builds a running board from a level, the rules, a seed and what the player brings along, and ties the script
// functions of the configuration to it.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "match3/sim/board/fint.h"
#include "records/match3/levels.h"
#include "records/match3/rules.h"

namespace game {

class M3IBoostersInventory;
class M3IConfRepo;
class M3IScriptHooks;
class M3ISpawnAssistant;
class M3ITutorial;
class M3Sim;

// M3LevelStart holds what an attempt at a level starts with. Its lists are shared with the board.
struct M3LevelStart {
  std::shared_ptr<std::vector<std::uint32_t>> selected_start_boosters;
  std::shared_ptr<std::vector<ItemAmount>> bonuses;
  std::shared_ptr<M3ISpawnAssistant> assistant;     // none: the same tables for everybody
  std::shared_ptr<M3IBoostersInventory> inventory;  // none: plenty of everything
  M3ITutorial* tutorial = nullptr;
  bool quiet_shuffle_at_start = true;
  std::uint32_t super_rainbow = 0;
};

class M3Creator {
 public:
  static constexpr FInt FDT = FInt::FromParts(0, 50);  // a tick, in seconds; a little less than 0.05
  static constexpr float DT = FDT.ToFloat();

  // The configuration, the scripts and the tutorial outlive the board. A level that contradicts itself throws an
  // Error with its name and the place.
  static std::unique_ptr<M3Sim> CreateM3(std::int32_t rseed, const M3IConfRepo& configs, const M3ConfLevel& conf,
                                         M3IScriptHooks& scripts, const M3LevelStart& start);

  static std::shared_ptr<M3ISpawnAssistant> CreateAssistant(const M3ConfRules& rules, const M3ConfLevel& conf,
                                                            std::uint32_t attempt, float factor_by_missed_days);

 private:
  static void AssignCellSpecifics(M3Sim& m3, const M3ConfLevelSpecifics& s);
};

}  // namespace game

// Decides which chip a generator cell releases and which chip fills a cell of the starting board.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "match3/sim/spawning/shuffle_bag.h"
#include "match3/sim/spawning/spawn_spec.h"
#include "records/match3/rules.h"

namespace game {

class M3Assets;
class M3IMatcher;
class M3ISpawnAssistant;
class M3Spawner;
struct M3Pos;

class M3ISpawner {
 public:
  virtual ~M3ISpawner() = default;

  // MakeForSpawnAt gives none when nothing is to be spawned there now.
  virtual M3SpawnSpec MakeForSpawnAt(M3Assets& assets, M3Pos pos) = 0;
  virtual M3SpawnSpec MakeForInitialSpawnAt(M3Assets& assets, M3Pos pos) = 0;
  virtual M3SpawnSpec GetChipForCertainRandom(std::uint32_t random_chip) = 0;
  virtual M3SpawnSpec GetChipForRandom() = 0;
  virtual M3Spawner* FindSpawner(std::uint32_t spawner_id) = 0;
};

// M3SpawnerEntry is one kind of chip that a generator makes. A limit of 0 is no limit.
struct M3SpawnerEntry {
  M3SpawnSpec obj;
  std::int32_t chance = 0;
  std::uint32_t max_on_screen = 0;
  std::uint32_t max_to_spawn = 0;
  std::uint32_t force_period = 0;  // at every such spawn, and at no other
  std::uint32_t min_period = 0;    // not again within so many spawns
  std::uint32_t max_period = 0;    // forced when absent for so many spawns
  bool skip_for_initial = false;
  bool min_on_screen = false;  // forced while there is none on the board
  M3SpawnIcon icon = M3SpawnIcon::clear;
};

// The generator of one id: weighted tables, the limits of its entries, and what it has spawned so far.
class M3Spawner : public M3ISpawner {
 public:
  static constexpr int TABLE_SIZE = 1000;

  M3Spawner(M3IMatcher& matcher, M3IRandom& rand, std::shared_ptr<M3ISpawnAssistant> assistant,
            std::int32_t max_spawn_attempts);
  M3Spawner(M3IMatcher& matcher, M3IRandom& rand, std::int32_t max_spawn_attempts);

  // False for an object that is there already, unless it is to be overwritten. Draws random numbers.
  bool AddType(const M3SpawnerEntry& entry, bool overwrite);
  void AddChipToInitialQueue(const M3SpawnSpec& chip, bool for_instance);
  std::vector<M3SpawnSpec> GetListInitialChips() const;  // a copy for one generator cell; empty when shared

  M3SpawnSpec MakeForSpawnAt(M3Assets& m3, M3Pos pos) override;
  M3SpawnSpec MakeForInitialSpawnAt(M3Assets& m3, M3Pos pos) override;
  M3SpawnSpec DoMakeForSpawnAt(M3Assets& m3, M3Pos pos, bool for_initial);
  M3SpawnSpec MakeForSpawn(M3Assets& m3);  // for no cell in particular
  M3SpawnSpec MakeNonMatchingAtPos(M3Assets& m3, M3Pos pos, bool for_initial);

  // The colours behind the level's random chips. A certain random chip has one colour for the whole level.
  M3SpawnSpec GetChipForRandom() override;
  M3SpawnSpec GetChipForCertainRandom(std::uint32_t random_chip) override;
  static bool IsCertainRandomChip(std::uint32_t type);

  M3Spawner* FindSpawner(std::uint32_t) override { return nullptr; }
  std::int32_t GetMaxToSpawnChips(std::uint32_t type) const;  // -1 for no limit
  M3SpawnIcon GetIcon() const;

 private:
  M3SpawnSpec RandNextType(std::int32_t attempt, bool for_initial);
  void ShuffleCertainRandomChips();

  void RefreshSpawnRestrictions(M3Assets& m3, bool for_initial);
  M3SpawnSpec FindForcedType(M3Assets& m3, bool for_initial) const;
  bool CheckType(const M3SpawnSpec& type, M3Assets& m3, bool register_type);
  bool CheckType(const M3SpawnSpec& type, M3Assets& m3, M3Pos pos, bool for_initial);
  void RegisterChipSpawned(const M3SpawnSpec& type);

  bool IsRestrictedByMaxOnScreen(const M3SpawnSpec& type_needle) const;
  bool IsRestrictedByMaxSpawned(const M3SpawnSpec& obj) const;
  bool IsRestrictedByGoals(M3Assets& m3, const M3SpawnSpec& obj) const;
  bool IsRestrictedByForcePeriod(const M3SpawnSpec& obj) const;
  bool IsRestrictedByMinPeriod(const M3SpawnSpec& obj) const;

  const M3SpawnerEntry* FindEntry(const M3SpawnSpec& obj) const;
  bool IsAmongLastSpawned(std::uint32_t type, std::uint32_t count) const;
  std::uint32_t CountCellObjects(const M3SpawnerEntry& entry, M3Assets& m3) const;

  M3IRandom& rand;
  M3IMatcher& matcher;
  std::shared_ptr<M3ISpawnAssistant> assistant;
  std::int32_t max_spawn_attempts;
  std::vector<M3SpawnerEntry> entries;
  std::vector<M3SpawnSpec> rand_table, initial_rand_table;
  M3RandShuffleBag<M3SpawnSpec> emergency_shuffle_bag;  // when the tables bring nothing that fits
  std::vector<M3SpawnSpec> restricted_types_for_spawn;  // barred from the current draw
  std::map<M3SpawnSpec, std::uint32_t> spawned_chips_counts;
  std::vector<std::uint32_t> spawned_history;
  std::map<std::uint32_t, M3SpawnSpec> certain_random_chips;
  std::vector<M3SpawnSpec> initial_sequence_chips;  // released first
  bool initial_chips_for_instance = false;          // every generator cell has a copy of that queue
};

}  // namespace game

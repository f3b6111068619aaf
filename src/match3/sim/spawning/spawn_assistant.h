// Turns a spawner's entries into its weighted tables, and may make a level easier for a player who struggles: the
// most likely chip gets more weight, so that the running board brings more matches.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "match3/sim/board/fint.h"
#include "match3/sim/spawning/spawner.h"

namespace game {

class M3IBlackboard;

class M3ISpawnAssistant {
 public:
  virtual ~M3ISpawnAssistant() = default;

  virtual void UpdateRandTables(std::span<M3SpawnSpec> initial_rand_table, std::span<M3SpawnSpec> rand_table,
                                std::int32_t count, M3IRandom& rand, const std::vector<M3SpawnerEntry>& entries) = 0;
  virtual void SaveParams(M3IBlackboard* blackboard) = 0;  // for the replay
};

// Gives every player the same tables.
class M3BaseSpawnAssistant : public M3ISpawnAssistant {
 public:
  void UpdateRandTables(std::span<M3SpawnSpec> initial_rand_table, std::span<M3SpawnSpec> rand_table,
                        std::int32_t count, M3IRandom& rand, const std::vector<M3SpawnerEntry>& entries) override;
  void SaveParams(M3IBlackboard* blackboard) override { SaveParams(blackboard, 0, 1); }

  // The weight of the most likely chip is multiplied by it. The starting board is never made easier.
  virtual float GetSimplificationFactor(bool) const { return 1; }
  virtual std::int32_t GetChancesSumm(const std::vector<M3SpawnerEntry>& entries, bool for_initial) const;

 protected:
  void SaveParams(M3IBlackboard* blackboard, std::uint32_t attempt, float factor_by_missed_days) const;

 private:
  void UpdateRandTable(std::span<M3SpawnSpec> table, std::int32_t count, M3IRandom& rand,
                       const std::vector<M3SpawnerEntry>& entries, bool for_initial) const;
  FInt CalcChance(const std::vector<M3SpawnerEntry>& entries, std::size_t i, bool for_initial) const;
  void SetEntryWithMaxChance(M3IRandom& rand, const std::vector<M3SpawnerEntry>& entries);

  std::size_t ind_entry_with_max_chance = 0;
};

class M3SpawnAssistantByMissedDays : public M3BaseSpawnAssistant {
 public:
  explicit M3SpawnAssistantByMissedDays(float factor_by_missed_days) : factor_by_missed_days(factor_by_missed_days) {}

  void SaveParams(M3IBlackboard* blackboard) override;
  float GetSimplificationFactor(bool for_initial) const override;

  const float factor_by_missed_days;
};

class M3SpawnAssistantByLosses : public M3BaseSpawnAssistant {
 public:
  M3SpawnAssistantByLosses(const std::vector<M3SimplificationByLosses>& rules, std::uint32_t lvl,
                           M3LevelOfDifficulty difficulty, std::uint32_t attempt);

  void SaveParams(M3IBlackboard* blackboard) override;
  float GetSimplificationFactor(bool for_initial) const override;

  const std::uint32_t attempt;

 private:
  static std::vector<M3SimplificationByLossesRule> FindRules(const std::vector<M3SimplificationByLosses>& rules,
                                                             std::uint32_t lvl, M3LevelOfDifficulty difficulty);

  std::vector<M3SimplificationByLossesRule> rules;
};

// M3SpawnAssistantCombo helps by missed days or by losses, whichever helps more.
class M3SpawnAssistantCombo : public M3BaseSpawnAssistant {
 public:
  M3SpawnAssistantCombo(const std::vector<M3SimplificationByLosses>& rules, std::uint32_t lvl,
                        M3LevelOfDifficulty difficulty, std::uint32_t attempt, float factor_by_missed_days)
      : a_by_missed_days(factor_by_missed_days), a_by_losses(rules, lvl, difficulty, attempt) {}

  void SaveParams(M3IBlackboard* blackboard) override;
  float GetSimplificationFactor(bool for_initial) const override;

 private:
  M3SpawnAssistantByMissedDays a_by_missed_days;
  M3SpawnAssistantByLosses a_by_losses;
};

}  // namespace game

// The board's generators, one spawner per generator id. Id 1 is the default one: it fills the starting board, and it
// alone has the level's spawn assistant.
#pragma once

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "match3/sim/spawning/spawner.h"

namespace game {

class M3MultiTypeSpawner : public M3ISpawner {
 public:
  static constexpr std::uint32_t DEFAULT_ID = 1;

  M3MultiTypeSpawner(M3IMatcher& matcher, M3IRandom& rand, std::shared_ptr<M3ISpawnAssistant> assistant,
                     std::int32_t max_spawn_attempts);

  M3Spawner& FindOrCreateSpawner(std::uint32_t spawner_id);
  M3Spawner* FindSpawner(std::uint32_t spawner_id) override;

  // An object that a spawner has already is refused.
  bool AddType(std::uint32_t spawner_id, const M3SpawnerEntry& entry);
  void AddType(const M3SpawnerEntry& entry);  // to every spawner
  void AddChipToInitialQueue(std::uint32_t spawner_id, const M3SpawnSpec& chip, bool for_instance);

  M3SpawnSpec MakeForSpawnAt(M3Assets& assets, M3Pos pos) override;
  M3SpawnSpec MakeForInitialSpawnAt(M3Assets& assets, M3Pos pos) override;
  M3SpawnSpec GetChipForRandom() override { return default_spawner->GetChipForRandom(); }
  M3SpawnSpec GetChipForCertainRandom(std::uint32_t random_chip) override {
    return default_spawner->GetChipForCertainRandom(random_chip);
  }

 private:
  M3IMatcher& matcher;
  M3IRandom& rand;
  std::int32_t max_spawn_attempts;
  std::vector<std::pair<std::uint32_t, std::unique_ptr<M3Spawner>>> spawners;  // in the order they were made
  M3Spawner* default_spawner;
};

}  // namespace game

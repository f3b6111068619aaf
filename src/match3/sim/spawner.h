// Decides which chip a generator cell releases and which chip fills a cell of the starting board.
#pragma once

#include <cstdint>

#include "match3/sim/spawn_spec.h"

namespace game {

class M3Assets;
class M3Spawner;
struct M3Pos;

class M3ISpawner {
 public:
  virtual ~M3ISpawner() = default;

  // None when nothing is to be spawned there now.
  virtual M3SpawnSpec MakeForSpawnAt(M3Assets& assets, M3Pos pos) = 0;
  virtual M3SpawnSpec MakeForInitialSpawnAt(M3Assets& assets, M3Pos pos) = 0;
  virtual M3SpawnSpec GetChipForCertainRandom(std::uint32_t random_chip) = 0;
  virtual M3SpawnSpec GetChipForRandom() = 0;
  virtual M3Spawner* FindSpawner(std::uint32_t spawner_id) = 0;
};

}  // namespace game

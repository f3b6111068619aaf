/*
 * Routes spawn requests to the right spawner, found by id in a list searched from the front. For
 * the running board, a queue on the cell's generator is served first, then the spawner with that
 * generator's id decides. The starting board takes no notice of generators and asks the default
 * spawner. A spawner is made when its id is first configured, and they share one matcher and one
 * source of random numbers.
 */
#include "match3/sim/spawning/multi_type_spawner.h"

#include "match3/sim/setup/assets.h"

namespace game {

M3MultiTypeSpawner::M3MultiTypeSpawner(M3IMatcher& matcher, M3IRandom& rand,
                                       std::shared_ptr<M3ISpawnAssistant> assistant, std::int32_t max_spawn_attempts)
    : matcher(matcher), rand(rand), max_spawn_attempts(max_spawn_attempts) {
  spawners.emplace_back(DEFAULT_ID,
                        std::make_unique<M3Spawner>(matcher, rand, std::move(assistant), max_spawn_attempts));
  // The pointer outlives growth of the list, since moving a unique_ptr leaves its M3Spawner in
  // place.
  default_spawner = spawners.front().second.get();
}

M3Spawner* M3MultiTypeSpawner::FindSpawner(std::uint32_t spawner_id) {
  for (const auto& [id, spawner] : spawners)
    if (id == spawner_id) return spawner.get();
  return nullptr;
}

M3Spawner& M3MultiTypeSpawner::FindOrCreateSpawner(std::uint32_t spawner_id) {
  if (M3Spawner* spawner = FindSpawner(spawner_id)) return *spawner;
  return *spawners.emplace_back(spawner_id, std::make_unique<M3Spawner>(matcher, rand, max_spawn_attempts)).second;
}

bool M3MultiTypeSpawner::AddType(std::uint32_t spawner_id, const M3SpawnerEntry& entry) {
  return FindOrCreateSpawner(spawner_id).AddType(entry, false);
}

void M3MultiTypeSpawner::AddType(const M3SpawnerEntry& entry) {
  // A spawner that has the object already keeps its own entry, and one made later does not get
  // this entry.
  for (const auto& [id, spawner] : spawners) spawner->AddType(entry, false);
}

void M3MultiTypeSpawner::AddChipToInitialQueue(std::uint32_t spawner_id, const M3SpawnSpec& chip, bool for_instance) {
  FindOrCreateSpawner(spawner_id).AddChipToInitialQueue(chip, for_instance);
}

M3SpawnSpec M3MultiTypeSpawner::MakeForSpawnAt(M3Assets& assets, M3Pos pos) {
  // The cell must have a generator. Chips from its queue bypass M3Spawner, so they count towards
  // no limit or period there.
  M3SpawnerInstance& instance = *assets.fields.current().cells.At(pos)->spawner;
  if (!instance.initial_sequence_chips.empty()) {
    const M3SpawnSpec first = instance.initial_sequence_chips.front();
    instance.initial_sequence_chips.erase(instance.initial_sequence_chips.begin());
    return first;
  }
  M3Spawner* spawner = FindSpawner(instance.id);
  return spawner ? spawner->DoMakeForSpawnAt(assets, pos, false) : M3SpawnSpec::None;
}

M3SpawnSpec M3MultiTypeSpawner::MakeForInitialSpawnAt(M3Assets& assets, M3Pos pos) {
  return default_spawner->DoMakeForSpawnAt(assets, pos, true);
}

}  // namespace game

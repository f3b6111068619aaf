// Script functions for the contents of gifts, and for the lives of chips.
#include <array>

#include "match3/nodes/board_natives.h"
#include "match3/nodes/board_parts.h"
#include "match3/sim/sim.h"
#include "match3/sim/spawning/multi_type_spawner.h"
#include "match3/sim/spawning/random.h"

namespace game {
namespace {

// SpawnerForGift is one generator that a gift may release.
struct SpawnerForGift {
  std::uint32_t id;
  M3Spawner* spawner;
  std::int32_t amount, chance;
};

std::vector<SpawnerForGift> SpawnersOf(M3Sim& m3, const M3ConfLevelSpecifics& specifics) {
  std::vector<SpawnerForGift> found;
  const std::vector<std::int32_t>& params = specifics.sparams;
  for (std::size_t i = 3; i < params.size(); i += 3) {
    const auto id = std::uint32_t(params[i]);
    M3Spawner* spawner = GetSpawner(m3).FindSpawner(id);
    if (!spawner) continue;
    found.push_back(
        {id, spawner, i + 1 < params.size() ? params[i + 1] : 1, i + 2 < params.size() ? params[i + 2] : 1});
  }
  return found;
}

// A table of chances, shuffled before one is drawn: the draws and their number are rules of the game.
const SpawnerForGift& Draw(M3IRandom& rand, const std::vector<SpawnerForGift>& entries) {
  constexpr std::size_t SLOTS = 1000;
  std::int32_t sum = 0;
  for (const SpawnerForGift& entry : entries) sum += entry.chance;
  std::array<const SpawnerForGift*, SLOTS> table;
  table.fill(&entries.back());  // it takes what the others' rounding leaves
  std::size_t slot = 0;
  for (std::size_t i = 0; sum > 0 && i + 1 < entries.size(); ++i) {
    const FInt normalized = FInt(entries[i].chance) / FInt(sum);
    for (std::int32_t share = (normalized * std::int32_t(SLOTS)).IntValue(); share > 0 && slot < SLOTS; --share)
      table[slot++] = &entries[i];
  }
  constexpr auto END = std::int32_t(SLOTS);
  for (std::int32_t i = 0; i < END; ++i)
    std::swap(table[std::size_t(i)], table[std::size_t(rand.GetRandomRange(i, END))]);
  return *table[std::size_t(rand.GetRandomRange(0, END))];
}

// M3GiftGetSpawner tells whether the gift has something to release, which generator does, and how many.
std::tuple<bool, std::uint32_t, std::int32_t> Script_M3GiftGetSpawner(M3Sim& m3, M3Chip& gift) {
  const M3ConfLevelSpecifics* specifics = gift.FindSpecifics(M3LevelSpecificsType::SetSpawnerForGift);
  const std::vector<SpawnerForGift> entries = specifics ? SpawnersOf(m3, *specifics) : std::vector<SpawnerForGift>();
  if (entries.empty()) return {false, 0, 0};
  const SpawnerForGift& drawn = Draw(*m3.rand, entries);
  return {!drawn.spawner->MakeForSpawn(*m3.assets).is_none(), drawn.id, drawn.amount};
}

M3SpawnSpec Script_M3GiftGenerateChipType(M3Sim& m3, std::uint32_t spawner_id) {
  return native::Required(GetSpawner(m3).FindSpawner(spawner_id)).MakeForSpawn(*m3.assets);
}
M3SpawnSpec Script_M3CreateM3SpawnSpec(std::uint32_t chip_type, std::uint32_t chip_health, std::uint32_t block_type,
                                       std::uint32_t block_health) {
  return {chip_type, chip_health, block_type, block_health};
}

void Script_M3ChipSetLife(M3Chip& chip, std::int32_t life) {
  chip.SetLife(life);
}
void Script_M3ChipRestoreLife(M3Chip& chip) {
  chip.SetLife(chip.conf->max_life);
}

}  // namespace

const NativeList& GiftNatives() {
  static const NativeList natives{
      Fn("M3GiftGetSpawner", Script_M3GiftGetSpawner, {"m3", "gift"}),
      Fn("M3GiftGenerateChipType", Script_M3GiftGenerateChipType, {"m3", "spawner_id"}),
      Fn("M3CreateM3SpawnSpec", Script_M3CreateM3SpawnSpec, {"chip_type", "chip_health", "block_type", "block_health"}),
      Fn("M3ChipRestoreLife", Script_M3ChipRestoreLife, {"chip"}),
      Fn("M3ChipSetLife", Script_M3ChipSetLife, {"chip", "life"}),
  };
  return natives;
}

}  // namespace game

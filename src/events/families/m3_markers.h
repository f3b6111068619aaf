// The two that work on the board for an event whose markers are collected there.
#pragma once

#include <cstdint>
#include <vector>

#include "match3/sim/sim.h"
#include "match3/sim/spawning/random.h"
#include "records/events/currency_events.h"

namespace game {

// Puts markers on chips that fall from the spawners: on the same ones whenever the level is played with the same seed.
class GvntM3MarkerGenerator {
 public:
  GvntM3MarkerGenerator(M3Sim& m3, const std::vector<ConfGvntProbabilityByAmountSpec>& generation_probabilities,
                        M3MarkerType marker_type);

  void GenerateForChip(M3Chip& chip, M3SourceSpawn source_spawn);

 private:
  static bool ChipIsMatch(const M3Chip& chip, M3SourceSpawn source_spawn);
  bool TryGenerateMarker();
  std::uint32_t GetGenerationProbability() const;  // in percent

  M3Sim& m3;
  const std::vector<ConfGvntProbabilityByAmountSpec>& generation_probabilities;
  const M3MarkerType marker_type;
  std::int32_t generated_markers_amount = 0;
  M3FixedRandom rand;
};

// Counts the marked chips that the player clears.
class GvntM3MarkerCollector {
 public:
  GvntM3MarkerCollector(M3Sim& m3, M3MarkerType marker_type) : m3(m3), marker_type(marker_type) {}

  void TryCollect(M3Chip& chip, M3DamageType damage_type);
  void TryCollect(const M3Sim::Replacement& replacement);  // whatever its cause
  std::uint32_t GetAmount() const { return collected_markers_num; }
  void RemoveAll() { collected_markers_num = 0; }

 private:
  void ConsiderMarkerForChip(M3Chip& chip);

  M3Sim& m3;
  const M3MarkerType marker_type;
  std::uint32_t collected_markers_num = 0;
};

}  // namespace game

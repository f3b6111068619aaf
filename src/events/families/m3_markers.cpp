/*
 * Marks chips that come from spawners, with a chance that depends on how many were marked before,
 * and counts the marked chips that are cleared or replaced. Generator and collector share no
 * counter: they meet in the markers on the chips of the simulation.
 */
#include "events/families/m3_markers.h"

#include <algorithm>

#include "match3/sim/board/chip.h"
#include "match3/sim/specifics/specifics.h"
#include "records/match3/elements_enums.h"

namespace game {
namespace {

constexpr M3Chips AVAILABLE_M3_CHIPS[] = {M3Chips::red,    M3Chips::green, M3Chips::blue,
                                          M3Chips::yellow, M3Chips::pink,  M3Chips::cyan};
constexpr M3DamageType AVAILABLE_M3_DAMAGE_TYPES[] = {M3DamageType::MATCH, M3DamageType::BOMB_DIRECT,
                                                      M3DamageType::DESTROY_DIRECT};

}  // namespace

GvntM3MarkerGenerator::GvntM3MarkerGenerator(
    M3Sim& m3, const std::vector<ConfGvntProbabilityByAmountSpec>& generation_probabilities, M3MarkerType marker_type)
    : m3(m3),
      generation_probabilities(generation_probabilities),
      marker_type(marker_type),
      rand(m3.rand->GetRandomSeed()) {}

void GvntM3MarkerGenerator::GenerateForChip(M3Chip& chip, M3SourceSpawn source_spawn) {
  // The chip is checked before the roll, so chips that cannot be marked use up no random number
  // and do not shift the later ones.
  if (!ChipIsMatch(chip, source_spawn) || !TryGenerateMarker()) return;
  m3.AddMarkerToChip(chip, marker_type, M3Chips::red, true);
  ++generated_markers_amount;
}

bool GvntM3MarkerGenerator::ChipIsMatch(const M3Chip& chip, M3SourceSpawn source_spawn) {
  return source_spawn == M3SourceSpawn::from_spawner &&
         std::ranges::count(AVAILABLE_M3_CHIPS, M3Chips(chip.type())) > 0;
}

bool GvntM3MarkerGenerator::TryGenerateMarker() {
  const std::uint32_t probability = GetGenerationProbability();
  // At 0 percent the roll is skipped, as a roll of 0 would pass the comparison.
  return probability > 0 && std::uint32_t(rand.GetRandomRange(0, 100)) <= probability;
}

std::uint32_t GvntM3MarkerGenerator::GetGenerationProbability() const {
  const auto found =
      std::ranges::find_if(generation_probabilities, [this](const ConfGvntProbabilityByAmountSpec& band) {
        // Both bounds belong to the band, and a negative maximum leaves it open. A band from 0 to
        // 2 serves the first three markers. The first fitting band wins.
        return band.min_amount <= generated_markers_amount &&
               (band.max_amount < 0 || band.max_amount >= generated_markers_amount);
      });
  return found == generation_probabilities.end() ? 0 : found->p;
}

void GvntM3MarkerCollector::TryCollect(M3Chip& chip, M3DamageType damage_type) {
  // A chip that survives the hit keeps its marker.
  if (chip.life < 1 && std::ranges::count(AVAILABLE_M3_DAMAGE_TYPES, damage_type) > 0) ConsiderMarkerForChip(chip);
}

void GvntM3MarkerCollector::TryCollect(const M3Sim::Replacement& replacement) {
  for (M3Chip* chip : replacement.chips) ConsiderMarkerForChip(*chip);
}

void GvntM3MarkerCollector::ConsiderMarkerForChip(M3Chip& chip) {
  // The marker is removed once it is counted, so a chip that comes here twice counts once.
  if (!M3Specifics::marker.CellMarkerExists(&chip, marker_type)) return;
  ++collected_markers_num;
  m3.RemoveMarkerFromChip(chip, marker_type, {});
}

}  // namespace game

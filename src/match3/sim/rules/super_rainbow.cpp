/*
 * Charges a booster from pairs of chips up to a limit that depends on how often it was used.
 */
#include "match3/sim/rules/super_rainbow.h"

#include <algorithm>

#include "engine/base/error.h"
#include "match3/sim/board/chip.h"

namespace game {

M3BoosterSuperRainbow::M3BoosterSuperRainbow(const M3ConfAccumulativeBooster& conf) : conf(conf) {
  UpdateMax();
}

void M3BoosterSuperRainbow::UpdateMax() {
  if (uses >= conf.max_energy.size()) throw Error("Booster " + conf.strid + " has no max_energy for its next use");
  cur = 0;
  max = conf.max_energy[uses];
}

void M3BoosterSuperRainbow::Use() {
  // Stays on the last entry once it is reached: with three entries, uses goes 0, 1, 2, 2.
  uses = std::min(uses + 1, std::uint32_t(conf.max_energy.size()) - 1);
  UpdateMax();
}

std::uint32_t M3BoosterSuperRainbow::GetEnergy(std::uint32_t chip1, std::uint32_t chip2) const {
  for (const auto& entry : conf.energy) {
    const auto a = std::uint32_t(entry.chip1), b = std::uint32_t(entry.chip2);
    if ((a == chip1 && b == chip2) || (a == chip2 && b == chip1)) return entry.energy;
  }
  return 0;
}

bool M3BoosterSuperRainbow::TryDamageChips(const M3Chip* chip1, const M3Chip* chip2) {
  const std::uint32_t energy = GetEnergy(chip1 ? chip1->conf->id : 0, chip2 ? chip2->conf->id : 0);
  // Capped so that cur never passes max and the subtraction cannot wrap: at 8 of 10, an energy of
  // 5 adds 2.
  cur += std::min(energy, max - cur);
  return energy > 0;
}

float M3BoosterSuperRainbow::GetProgress() const {
  return float(cur) / float(max);
}

}  // namespace game

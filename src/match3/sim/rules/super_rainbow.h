// The booster that charges while the player combines special chips, and is used when it is full.
#pragma once

#include <cstdint>

#include "records/match3/boosters.h"

namespace game {

class M3Chip;

class M3BoosterSuperRainbow {
 public:
  explicit M3BoosterSuperRainbow(const M3ConfAccumulativeBooster& conf);

  void UpdateMax();  // starts charging anew
  void Use();
  std::uint32_t GetEnergy(std::uint32_t chip1, std::uint32_t chip2) const;
  bool TryDamageChips(const M3Chip* chip1, const M3Chip* chip2);  // true when the pair gave energy

  std::uint32_t GetTotalAmount() const { return max; }
  std::uint32_t GetAmount() const { return cur; }
  float GetProgress() const;
  bool ProgressIsReached() const { return GetProgress() == 1.0f; }

  const M3ConfAccumulativeBooster& conf;

 private:
  std::uint32_t cur = 0;
  std::uint32_t max = 0;
  std::uint32_t uses = 0;  // in this board
};

}  // namespace game

// A level's wish to hide chips in layer cells: how many of a kind, in which layer, in which rectangle of which field.
#pragma once

#include <cstdint>

#include "match3/sim/board/pos.h"

namespace game {

struct M3SpecificsParamsSpawnChipForLayer {
  // Pads the record to its eight parameters.
  explicit M3SpecificsParamsSpawnChipForLayer(M3ConfLevelSpecifics& spec) {
    if (spec.sparams.size() < 8) spec.sparams.resize(8);
    const std::vector<std::int32_t>& p = spec.sparams;
    field = p[0];
    layer = static_cast<M3ChipsLayered>(p[1]);
    chip = static_cast<M3Chips>(p[2]);
    amount = p[3];
    rect = M3Rect({p[4], p[5]}, p[6], p[7]);
  }

  M3ChipsLayered layer;
  M3Chips chip;
  M3Rect rect;
  std::int32_t field;
  std::int32_t amount;
};

}  // namespace game

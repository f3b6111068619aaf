// Counts the levels that are played in a row without a return to the world, and says when it is time for one.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/base/engine_ns.h"

namespace game {

class Configs;

class M3LevelConductor {
 public:
  M3LevelConductor(Configs& configs, std::function<std::uint32_t()> GetLevelNumber);

  bool CanStayInGameMode() const;
  void IncAmountLevelsInRow() { ++cur_levels_in_row; }
  void ResetAmountLevelsInRow() { cur_levels_in_row = 0; }

 private:
  std::uint32_t cur_levels_in_row = 0;
  std::int32_t max_levels_in_row = 0;  // negative: no limit
  std::int32_t min_level_for_btn_play_next = 0;
  const std::function<std::uint32_t()> GetLevelNumber;
};

}  // namespace game

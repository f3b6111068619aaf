#include "match3/flow/level_conductor.h"

#include "records/match3/rules.h"
#include "save/configs.h"

namespace game {

M3LevelConductor::M3LevelConductor(Configs& configs, std::function<std::uint32_t()> GetLevelNumber)
    : GetLevelNumber(std::move(GetLevelNumber)) {
  const auto* rules = configs.Find<M3ConfRules>("@m3/rules");
  if (!rules) return;
  max_levels_in_row = rules->max_levels_in_row;
  min_level_for_btn_play_next = rules->min_level_for_btn_play_next;
}

bool M3LevelConductor::CanStayInGameMode() const {
  if (std::int64_t{GetLevelNumber()} < min_level_for_btn_play_next) return false;
  return max_levels_in_row < 0 || cur_levels_in_row < std::uint32_t(max_levels_in_row);
}

}  // namespace game

// An attempt at a level may get the super rainbow, the main reward of the battle pass that runs now.
#pragma once

#include <cstdint>

#include "engine/base/engine_ns.h"

namespace game {

class BattlePassHub;
class M3IBoostersInventory;
class M3IConfRepo;
struct M3ConfAccumulativeBooster;

// The main reward of a season that runs and has been introduced, if it is such a booster.
const M3ConfAccumulativeBooster* FindBattlePassBooster(const M3IConfRepo& configs, const BattlePassHub* hub);

// The booster's id, or 0. There may be no hub and no inventory.
std::uint32_t GetSuperRainbowForLevel(const M3IConfRepo& configs, const BattlePassHub* battle_pass_hub,
                                      M3IBoostersInventory* inventory, bool is_bonus_level);

}  // namespace game

// Whether an attempt at a level gets the super rainbow: the main reward of the battle pass that runs now.
#pragma once

#include <cstdint>

#include "engine/base/engine_ns.h"

namespace game {

class BattlePassHub;
class M3IBoostersInventory;
class M3IConfRepo;

// The booster's id, or 0. There may be no hub and no inventory.
std::uint32_t GetSuperRainbowForLevel(const M3IConfRepo& configs, const BattlePassHub* battle_pass_hub,
                                      M3IBoostersInventory* inventory, bool is_bonus_level);

}  // namespace game

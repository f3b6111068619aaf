// An attempt at a level may get the super rainbow: the booster that something beside the story lends to levels
// (SideActivity::lent_booster).
#pragma once

#include <cstdint>

#include "engine/base/engine_ns.h"

namespace game {

class M3IBoostersInventory;
class M3IConfRepo;

// GetSuperRainbowForLevel gives the booster's id, or 0. There may be no inventory.
std::uint32_t GetSuperRainbowForLevel(const M3IConfRepo& configs, std::uint32_t lent_booster,
                                      M3IBoostersInventory* inventory, bool is_bonus_level);

}  // namespace game

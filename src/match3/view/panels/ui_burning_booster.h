// The short show of a burning booster that is granted on the board.
#pragma once

#include <cstdint>

namespace game {

class VFX;
struct M3ConfBooster;

class UIBurningBooster {
 public:
  // stub: shows the booster in the effect "effects/m3/boosters/burning_booster_present_vfx", which has no layout yet,
  // and flies it to its place in the panel
  static void Open(VFX&, const M3ConfBooster&, std::uint32_t) {}
};

}  // namespace game

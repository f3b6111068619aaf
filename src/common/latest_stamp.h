#pragma once

#include <cstdint>

namespace game {

// LatestStamp is the time now, if that is known for sure. A saved stamp that is later was made while the player's clock
// was ahead.
std::uint32_t LatestStamp();

}  // namespace game

// The ground of every location is the plane y = 0.
#pragma once

#include <optional>

#include "engine/base/engine_ns.h"
#include "engine/base/math.h"

namespace game {

// GroundPointSeenFrom returns where a camera's axis meets the ground, before or behind the camera; nowhere for one that
// looks along it.
inline std::optional<Vec3> GroundPointSeenFrom(Vec3 position, Vec3 forward) {
  if (std::abs(forward.y) < 1e-6f) return std::nullopt;
  return position - forward * (position.y / forward.y);
}

}  // namespace game

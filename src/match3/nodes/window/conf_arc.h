// ConfArc is one cubic curve of an effect's path.
#pragma once

#include "core/math_utils.h"
#include "engine/base/engine_ns.h"

namespace game {

struct ConfArc {
  Vec3 Point(float t) const { return MathUtils::CalculateCubicBezierPoint(t, pos1, pos2, pos3, pos4); }
  float Length() const { return (pos2 - pos1).Length() + (pos3 - pos2).Length() + (pos4 - pos3).Length(); }

  Vec3 pos1, pos2, pos3, pos4;
};

}  // namespace game

/*
 * Blends the four points of a path with the cubic Bernstein weights, which add up to 1; both ends
 * must be set, and t is not clamped.
 */
#include "ui/motion/bezier_path.h"

namespace game {

Vec3 BezierPath::Item(int i) const {
  switch (i) {
    case 0: return src->position();
    case 1: return src->tangent();
    case 2: return dst->tangent();
    case 3: return dst->position();
    default: return {};
  }
}

Vec3 BezierPath::PointAlongPath(float t) const {
  const float left = 1 - t;
  return Item(0) * (left * left * left) + Item(1) * (3 * left * left * t) + Item(2) * (3 * left * t * t) +
         Item(3) * (t * t * t);
}

}  // namespace game

/*
 * Moves something along a chain of curves: elapsed time becomes a share from 0 to 1, move_curve
 * bends that share, and the vertex path, built on first use, turns it into a position.
 */
#include "world/locations/visual_path.h"

namespace game {

Vec3 VisualPath::Follow(float dt) {
  start_time += dt;
  return PointAlongPath(GetNormalizedTime());
}

float VisualPath::GetNormalizedTime() const {
  return time_length > 0 ? Clamp01(start_time / time_length) : 1;
}

Vec3 VisualPath::PointAlongPath(float t) {
  if (!vertex_path) UpdatePath();
  return vertex_path->EvaluatePosition(Clamp01(move_curve.At(t)));
}

std::vector<Vec3> VisualPath::Points() const {
  std::vector<Vec3> points;
  for (const CutscenePathCurve& curve : path.curves) {
    if (points.empty()) points.push_back(curve.p0);
    points.insert(points.end(), {curve.p1, curve.p2, curve.p3});
  }
  return points;
}

void VisualPath::SetPoints(std::vector<Vec3> points) {
  path.Clear();
  vertex_path.reset();
  // Neighbouring curves share a point, so 7 points give two curves, 0 to 3 and 3 to 6.
  for (std::size_t i = 0; i + 3 < points.size(); i += 3) {
    CutscenePathCurve& curve = path.AddNew();
    curve.p0 = points[i];
    curve.p1 = points[i + 1];
    curve.p2 = points[i + 2];
    curve.p3 = points[i + 3];
  }
}

}  // namespace game

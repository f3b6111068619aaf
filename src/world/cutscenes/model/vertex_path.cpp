/*
 * Cuts each Bezier curve into short straight segments and adds up their lengths, so that a share
 * of the total length can be turned into a segment and a share of that segment. Positions and
 * directions are then blended between the segment's two ends.
 */
#include "world/cutscenes/model/vertex_path.h"

#include "engine/scene/transform.h"

namespace game {
namespace {

constexpr int SEGMENTS_PER_CURVE = 20;
// This is 1 / SEGMENTS_PER_CURVE: change both together, or the segments no longer cover a curve
// exactly from 0 to 1.
constexpr float SEGMENT_STEP = 0.05f;

}  // namespace

VertexPath::VertexPath(const CutscenePath& path) {
  for (const CutscenePathCurve& curve : path.curves) {
    for (int i = 1; i <= SEGMENTS_PER_CURVE; ++i) {
      const float t0 = float(i - 1) * SEGMENT_STEP, t1 = float(i) * SEGMENT_STEP;
      const Vec3 from = curve.Evaluate(t0), to = curve.Evaluate(t1);
      points.insert(points.end(), {from, to});
      tangents.insert(tangents.end(), {curve.Tangent(t0), curve.Tangent(t1)});
      part_length.push_back((to - from).Length());
      length += part_length.back();
      line_length.push_back(length);
    }
  }
}

std::optional<VertexPath::Spot> VertexPath::Search(float time, Cache& cache) const {
  // The scan only runs forward, so an earlier time has to start again from the first segment.
  if (time < cache.time) cache = {};
  const float distance = length * time;
  for (std::size_t i = cache.segment; i < line_length.size(); ++i) {
    if (distance > line_length[i]) continue;
    cache = {time, i};
    const float along = distance - (i > 0 ? line_length[i - 1] : 0);
    // With segments of 1 and 2, time 0.5 means distance 1.5: segment 1, 0.5 along it, share 0.25.
    // A segment without length gives 0 instead of dividing by zero.
    return Spot{i, part_length[i] > 0 ? Clamp01(along / part_length[i]) : 0};
  }
  return std::nullopt;
}

Vec3 VertexPath::EvaluatePosition(float time) {
  const auto spot = Search(time, position_cache);
  return spot ? spot->On(points) : Vec3();
}

Quat VertexPath::EvaluateRotation(float time, bool move_back) const {
  // A fresh cache keeps this method const, at the price of a scan from the start.
  Cache from_start;
  const auto spot = Search(time, from_start);
  const Vec3 tangent = spot ? spot->On(tangents) : Vec3();
  return tangent == Vec3() ? Quat() : Quat::LookRotation(move_back ? -tangent : tangent);
}

void VertexPath::EvaluateTransform(float time, Transform& transform, bool move_back, bool force_y, bool apply_look) {
  const auto spot = Search(time, transform_cache);
  if (!spot) return;
  transform.SetPosition(spot->On(points));
  if (!apply_look) return;
  Vec3 tangent = spot->On(tangents);
  if (force_y) tangent.y = 0;
  // A vertical direction has nothing left once levelled; the object then keeps its rotation.
  if (tangent != Vec3()) transform.SetRotation(Quat::LookRotation(move_back ? -tangent : tangent));
}

}  // namespace game

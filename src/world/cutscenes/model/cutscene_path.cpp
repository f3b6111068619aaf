/*
 * Builds Bezier curves from configuration records, evaluates points and directions on them, and
 * hands the whole path to VertexPath to be cut into segments.
 */
#include "world/cutscenes/model/cutscene_path.h"

#include <algorithm>

#include "engine/base/curve.h"
#include "records/world/cutscenes.h"
#include "world/cutscenes/model/proto2node.h"
#include "world/cutscenes/model/vertex_path.h"

namespace game {

CutscenePathCurve::CutscenePathCurve(const ConfCutscenePathCurve& conf)
    : p0(Proto2Node::ToVector3(conf.p0)),
      p1(Proto2Node::ToVector3(conf.p1)),
      p2(Proto2Node::ToVector3(conf.p2)),
      p3(Proto2Node::ToVector3(conf.p3)) {}

Vec3 CutscenePathCurve::Evaluate(float time) const {
  return CubicBezier(p0, p1, p2, p3, Clamp01(time));
}

Vec3 CutscenePathCurve::Tangent(float time) const {
  // Where p0 equals p1, the derivative at 0 is zero and gives no direction; at 0.01 the middle
  // term still adds (p2 - p1) * 0.0594.
  const float t = std::clamp(time, 0.01f, 0.99f);
  const float s = 1 - t;
  return (p1 - p0) * (3 * s * s) + (p2 - p1) * (6 * t * s) + (p3 - p2) * (3 * t * t);
}

CutscenePath::CutscenePath(std::span<const ConfCutscenePathCurve> conf_curves) {
  for (const ConfCutscenePathCurve& conf : conf_curves) curves.emplace_back(conf);
}

VertexPath CutscenePath::ToVertexPath() const {
  return VertexPath(*this);
}

}  // namespace game

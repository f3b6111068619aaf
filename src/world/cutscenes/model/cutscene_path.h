// CutscenePath is a way through the world, made of cubic Bezier curves.
#pragma once

#include <span>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/math.h"

namespace game {

class VertexPath;
struct ConfCutscenePathCurve;

struct CutscenePathCurve {
  CutscenePathCurve() = default;
  explicit CutscenePathCurve(const ConfCutscenePathCurve& conf);

  Vec3 Evaluate(float time) const;
  Vec3 Tangent(float time) const;  // taken a little inside the ends, where control points often coincide

  Vec3 p0, p1, p2, p3;
};

class CutscenePath {
 public:
  CutscenePath() = default;
  explicit CutscenePath(std::span<const ConfCutscenePathCurve> conf_curves);

  CutscenePathCurve& AddNew() { return curves.emplace_back(); }
  void Clear() { curves.clear(); }
  VertexPath ToVertexPath() const;

  std::vector<CutscenePathCurve> curves;
};

}  // namespace game

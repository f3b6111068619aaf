// VisualPath is a way that a layout gives, for something that follows it in a fixed time.
#pragma once

#include <optional>
#include <vector>

#include "engine/scene/curve_field.h"
#include "world/cutscenes/model/vertex_path.h"

namespace game {

class VisualPath final : public Component {
 public:
  static constexpr const char* NAME = "visual_path";
  static void Fields(auto& field) {
    field("points", &VisualPath::Points, &VisualPath::SetPoints);
    field("move_curve", &VisualPath::move_curve);
    field("time_length", &VisualPath::time_length);
  }

  Vec3 Follow(float dt);  // stays at the end
  void Reset() { start_time = 0; }
  float GetNormalizedTime() const;
  Vec3 PointAlongPath(float t);
  void UpdatePath() { vertex_path = path.ToVertexPath(); }  // after it was changed

  CutscenePath path;
  Curve move_curve = Curve::Linear();  // the share of the way by that of the time
  float time_length = 1;               // seconds

 private:
  // The start, then two handles and the end of each curve.
  std::vector<Vec3> Points() const;
  void SetPoints(std::vector<Vec3> points);

  std::optional<VertexPath> vertex_path;
  float start_time = 0;  // seconds since it began
};

}  // namespace game

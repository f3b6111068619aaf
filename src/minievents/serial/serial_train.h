// The train on the serial's map: it stands on a step, and rides along the rails to another, leaning with them.
#pragma once

#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/component.h"
#include "ui/place.h"
#include "world/locations/visual_path.h"

namespace game {

class SerialTrain {
 public:
  // The curves join the steps, in their order.
  void Init(Component& host, SceneObject& marker, std::vector<VisualPath*> curves);
  void PlaceAt(const SceneObject& step, std::int32_t progress);
  Task<void> MoveMarker(std::int32_t from, std::int32_t to, float duration);  // progress
  void Play(const char* state);

  Place marker;

 private:
  // A curve of the ride, and its share of it.
  struct VisualPathInfo {
    Ref<VisualPath> curve, previous_curve, next_curve;
    float s_time, f_time;
  };

  VisualPath* Curve(std::int32_t index) const;
  std::vector<VisualPathInfo> PlanRide(std::int32_t from, std::int32_t to, float duration) const;
  static const VisualPathInfo& GetBezierPathByTime(const std::vector<VisualPathInfo>& ride, float time, float duration,
                                                   float& share);
  void RotateMarker(const VisualPathInfo& piece, float share, bool is_regress, bool smooth) const;
  void SetSmoke(float force) const;

  std::vector<Ref<VisualPath>> curves;
};

}  // namespace game

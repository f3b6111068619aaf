// FlightAnimation moves an object along a chain of curves that the layout draws with points and their handles.
#pragma once

#include <vector>

#include "engine/base/curve.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/scene_object.h"
#include "script/runtime/behavior_tree.h"

namespace game {

class FlightAnimationPoint final : public Component {
 public:
  static constexpr const char* NAME = "flight_point";
  static void Fields(auto& field) {
    field("in", &FlightAnimationPoint::in_tangent);
    field("out", &FlightAnimationPoint::out_tangent);
  }

  Transform& point() const { return Placement(); }
  void Rebind(const CloneMap& copy) override;

  Ref<SceneObject> in_tangent, out_tangent;
};

class FlightAnimation final : public Component {
 public:
  static constexpr const char* NAME = "flight_animation";
  static void Fields(auto& field) {
    field("object", &FlightAnimation::fly_object);
    field("points", &FlightAnimation::points);
    field("duration", &FlightAnimation::duration);
  }

  void Flight();  // from the beginning, along the path as it was at the first flight
  Task<void> DoFlight();
  NodePtr MakeScriptTask();
  void UpdatePath();

  void Update() override;
  void Rebind(const CloneMap& copy) override;

  Ref<SceneObject> fly_object;
  std::vector<Ref<FlightAnimationPoint>> points;
  Curve easing_curve = Curve::EaseInOut();
  float duration = 2;

 private:
  struct Vertex {
    Vec3 position;
    float distance;  // from the path's start
  };
  void AddCurve(const FlightAnimationPoint& from, const FlightAnimationPoint& to);
  Vec3 PositionAt(float share_of_length) const;

  std::vector<Vertex> path;
  bool has_flown = false, is_flying = false;
  float total_time = 0;
};

}  // namespace game

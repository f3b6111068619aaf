// BezierPath leads from one point of the scene to another in a cubic curve; each point has a tail that bends it.
#pragma once

#include "engine/base/easing.h"
#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"

namespace game {

class BezierPathPoint final : public Component {
 public:
  static constexpr const char* NAME = "bezier_point";
  static void Fields(auto& field) { field("tail", &BezierPathPoint::tail); }

  Vec3 position() const { return Placement().Position(); }
  Vec3 tangent() const { return tail ? tail->transform.Position() : Vec3(); }

  void Rebind(const CloneMap& copy) override { tail = copy(tail); }

  Ref<SceneObject> tail;
};

class BezierPath final : public Component {
 public:
  static constexpr const char* NAME = "bezier_path";
  static void Fields(auto& field) {
    field("from", &BezierPath::src);
    field("to", &BezierPath::dst);
  }

  // Item 0 is the start, 1 its tail, 2 the end's tail, 3 the end; any other is zero.
  Vec3 Item(int i) const;
  Vec3 PointAlongPath(float t) const;

  void Rebind(const CloneMap& copy) override {
    src = copy(src);
    dst = copy(dst);
  }

  Ref<BezierPathPoint> src, dst;
  Easing easing = Easing::Linear;
};

}  // namespace game

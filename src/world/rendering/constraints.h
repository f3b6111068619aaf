// Constraints keep their object with another one. Each acts when it is enabled and after every frame's updates, when
// all has moved; without a target it does nothing.
#pragma once

#include <string>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

class TargetConstraint : public Component {
 public:
  static void Fields(auto& field) {
    field("target", &TargetConstraint::target);
    field("offset", &TargetConstraint::offset);
  }

  void OnEnabled() override { LateUpdate(); }
  void LateUpdate() override {
    if (target) Follow();
  }
  void Rebind(const CloneMap& copy) override { target = copy(target); }

  Ref<SceneObject> target;
  Vec3 offset;

 protected:
  virtual void Follow() = 0;
  Vec3 TargetInParentSpace() const;  // as it is in the world where either has no parent
};

// Stays on the ground below the target, at the offset's height: a shadow.
class GroundConstraint final : public TargetConstraint {
 public:
  static constexpr const char* NAME = "ground_constraint";

 private:
  void Follow() override;
};

class PointConstraint final : public TargetConstraint {
 public:
  static constexpr const char* NAME = "point_constraint";
  static void Fields(auto& field) {
    TargetConstraint::Fields(field);
    field("maintain_scene_offset", &PointConstraint::maintainSceneOffset);
  }

  void OnEnabled() override;

  bool maintainSceneOffset = true;  // keeps the distance that it has when it is enabled

 private:
  void Follow() override;

  Vec3 relativeToTargetPos;
};

// A point of a flight's path, whose target may lie in another layout.
class UIBezierPointConstraint final : public TargetConstraint {
 public:
  static constexpr const char* NAME = "bezier_point_constraint";
  static void Fields(auto& field) {
    TargetConstraint::Fields(field);
    field("target_name", &UIBezierPointConstraint::target_name);
  }

  void OnEnabled() override;

  std::string target_name;  // is looked up when there is no target

 private:
  void Follow() override;
};

// Keeps an effect on the ground below the world's camera: rain, falling leaves.
class LocationVfxOnCameraConstraint final : public TargetConstraint {
 public:
  static constexpr const char* NAME = "vfx_on_camera_constraint";

  void OnEnabled() override;

 private:
  void Follow() override;
};

// Faces the world's camera, or another way, however its parent turns.
class RotationConstraint final : public Component {
 public:
  static constexpr const char* NAME = "rotation_constraint";
  static void Fields(auto& field) { field("rot", &RotationConstraint::rot); }

  void OnEnabled() override;
  void LateUpdate() override { Placement().SetRotation(qrot); }

  Vec3 rot{30, 45, 0};

 private:
  Quat qrot;
};

}  // namespace game

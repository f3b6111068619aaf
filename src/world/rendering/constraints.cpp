/*
 * Works out where an object belongs from the place of its target. The base class calls Follow only
 * with a target set, so the versions here use it unchecked. Overrides of OnEnabled do their
 * preparation first, because the base's OnEnabled already moves the object.
 */
#include "world/rendering/constraints.h"

#include "engine/scene/scene.h"

namespace game {

Vec3 TargetConstraint::TargetInParentSpace() const {
  const Vec3 position = target->transform.Position();
  const SceneObject* parent = Owner().Parent();
  return target->Parent() && parent ? parent->transform.PointToLocal(position) : position;
}

void GroundConstraint::Follow() {
  const Vec3 position = target->transform.Position();
  Placement().SetPosition({position.x + offset.x, offset.y, position.z + offset.z});
}

void PointConstraint::OnEnabled() {
  // Measured before the base call moves the object. An object one unit below its target at this
  // moment stays one below, with offset added on top.
  if (target && maintainSceneOffset) relativeToTargetPos = Placement().Position() - target->transform.Position();
  TargetConstraint::OnEnabled();
}

void PointConstraint::Follow() {
  Placement().SetPosition(target->transform.Position() + offset + relativeToTargetPos);
}

void UIBezierPointConstraint::OnEnabled() {
  if (!target && !target_name.empty()) target = Scenes::Get().Find(target_name);
  TargetConstraint::OnEnabled();
}

void UIBezierPointConstraint::Follow() {
  Placement().SetLocalPosition(TargetInParentSpace() + offset);
}

void LocationVfxOnCameraConstraint::OnEnabled() {
  if (!target) target = Scenes::Get().Find("default_camera");
  TargetConstraint::OnEnabled();
}

void LocationVfxOnCameraConstraint::Follow() {
  const Vec3 position = TargetInParentSpace();
  Placement().SetLocalPosition({position.x + offset.x, offset.y, position.z + offset.z});
}

void RotationConstraint::OnEnabled() {
  // Converted once per enabling, so a later change of rot shows after the next one.
  qrot = Quat::FromEuler(rot);
  LateUpdate();
}

}  // namespace game

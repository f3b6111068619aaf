/*
 * Keeps an object's placement relative to its parent and works out the world placement on demand.
 * Setters store local values and call Moved, which marks the object and its descendants stale;
 * ToWorld rebuilds from the topmost stale ancestor down and caches each result.
 */
#include "engine/transform.h"

#include "engine/scene_object.h"

namespace engine {

void Transform::SetLocalPosition(Vec3 position) {
  position_ = position;
  Moved();
}

void Transform::SetLocalRotation(Quat rotation) {
  rotation_ = rotation;
  Moved();
}

void Transform::SetLocalScale(Vec3 scale) {
  scale_ = scale;
  Moved();
}

void Transform::SetLocal(Vec3 position, Quat rotation, Vec3 scale) {
  position_ = position;
  rotation_ = rotation;
  scale_ = scale;
  Moved();
}

Quat Transform::Rotation() const {
  const SceneObject* parent = owner_.Parent();
  return parent ? parent->transform.Rotation() * rotation_ : rotation_;
}

// The world axes are turned back by the world rotation, and only the diagonal is kept, which drops
// shear. Unrotated, a scale of 2 under a parent of 3 gives 6.
Vec3 Transform::Scale() const {
  const Affine& world = ToWorld();
  const Quat back = Rotation().Inverse();
  return {(back * world.x).x, (back * world.y).y, (back * world.z).z};
}

void Transform::SetPosition(Vec3 position) {
  const SceneObject* parent = owner_.Parent();
  SetLocalPosition(parent ? parent->transform.PointToLocal(position) : position);
}

void Transform::SetRotation(Quat rotation) {
  const SceneObject* parent = owner_.Parent();
  // World rotation is parent times local, so the parent's inverse has to stand on the left.
  SetLocalRotation(parent ? parent->transform.Rotation().Inverse() * rotation : rotation);
}

const Affine& Transform::ToWorld() const {
  if (stale_) {
    const Affine local = Affine::Place(position_, rotation_, scale_);
    const SceneObject* parent = owner_.Parent();
    world_ = parent ? parent->transform.ToWorld() * local : local;
    stale_ = false;
  }
  return world_;
}

// Reading first makes the placement fresh, so that the next move counts again.
unsigned Transform::Version() const {
  ToWorld();
  return version_;
}

// A fresh placement has fresh ones above it, so below a stale one everything is stale already.
void Transform::Moved() {
  if (stale_) return;
  stale_ = true;
  ++version_;
  for (const auto& child : owner_.children_) child->transform.Moved();
}

}  // namespace engine

/*
 * Keeps an object's placement relative to its base and works out the world placement only when it
 * is read. The setters store local values and call Moved, which marks this placement and those
 * that follow it as stale. ToWorld then climbs through the bases, rebuilds what is stale and
 * caches it. The base is the transform this one hangs on, or else the parent object's.
 */
#include "engine/scene/transform.h"

#include "engine/scene/scene_object.h"

namespace engine {

// The links are raw pointers in both directions, so both ends are cut before this one goes.
Transform::~Transform() {
  if (hangs_on_) std::erase(hangs_on_->hangers_, this);
  for (Transform* hanger : hangers_) hanger->hangs_on_ = nullptr;
}

void Transform::HangOn(Transform* base) {
  if (base == hangs_on_) return;
  if (hangs_on_) std::erase(hangs_on_->hangers_, this);
  hangs_on_ = base;
  if (base) base->hangers_.push_back(this);
  Moved();
}

const Transform* Transform::Base() const {
  if (hangs_on_) return hangs_on_;
  const SceneObject* parent = owner_.Parent();
  return parent ? &parent->transform : nullptr;
}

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
  const Transform* base = Base();
  return base ? base->Rotation() * rotation_ : rotation_;
}

// Turning the world axes back by the world rotation leaves the scale on the diagonal: with no
// rotation, 2 under a base of 3 gives 6.
Vec3 Transform::Scale() const {
  const Affine& world = ToWorld();
  const Quat back = Rotation().Inverse();
  return {(back * world.x).x, (back * world.y).y, (back * world.z).z};
}

void Transform::SetPosition(Vec3 position) {
  const Transform* base = Base();
  SetLocalPosition(base ? base->PointToLocal(position) : position);
}

void Transform::SetRotation(Quat rotation) {
  const Transform* base = Base();
  SetLocalRotation(base ? base->Rotation().Inverse() * rotation : rotation);
}

const Affine& Transform::ToWorld() const {
  if (stale_) {
    const Affine local = Affine::Place(position_, rotation_, scale_);
    const Transform* base = Base();
    world_ = base ? base->ToWorld() * local : local;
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
  // A child that hangs elsewhere does not follow its parent; its own base reaches it through
  // hangers_.
  for (const auto& child : owner_.children_)
    if (!child->transform.hangs_on_) child->transform.Moved();
  for (Transform* hanger : hangers_) hanger->Moved();
}

}  // namespace engine

// Transform is where a scene object stands: its own values are relative to its parent.
#pragma once

#include <vector>

#include "engine/base/math.h"

namespace engine {

class SceneObject;

class Transform {
 public:
  explicit Transform(SceneObject& owner) : owner_(owner) {}
  ~Transform();
  Transform(const Transform&) = delete;
  Transform& operator=(const Transform&) = delete;

  Vec3 LocalPosition() const { return position_; }
  Quat LocalRotation() const { return rotation_; }
  Vec3 LocalEuler() const { return rotation_.Euler(); }
  Vec3 LocalScale() const { return scale_; }
  void SetLocalPosition(Vec3 position);
  void SetLocalRotation(Quat rotation);
  void SetLocalEuler(Vec3 degrees) { SetLocalRotation(Quat::FromEuler(degrees)); }
  void SetLocalScale(Vec3 scale);
  void SetLocal(Vec3 position, Quat rotation, Vec3 scale);
  void ResetLocal() { SetLocal({}, {}, Vec3::One()); }
  void CopyLocalFrom(const Transform& other) { SetLocal(other.position_, other.rotation_, other.scale_); }

  Vec3 Position() const { return ToWorld().origin; }
  Quat Rotation() const;
  Vec3 Euler() const { return Rotation().Euler(); }
  Vec3 Scale() const;  // what a child of scale 1 shows, without shear
  void SetPosition(Vec3 position);
  void SetRotation(Quat rotation);
  void SetEuler(Vec3 degrees) { SetRotation(Quat::FromEuler(degrees)); }

  Vec3 Right() const { return Rotation() * Vec3{1, 0, 0}; }
  Vec3 Up() const { return Rotation() * Vec3{0, 1, 0}; }
  Vec3 Forward() const { return Rotation() * Vec3{0, 0, 1}; }

  Vec3 PointToWorld(Vec3 local) const { return ToWorld().Point(local); }
  Vec3 PointToLocal(Vec3 world) const { return ToWorld().Inverse().Point(world); }
  const Affine& ToWorld() const;

  // HangOn takes another placement for its parent's: a canvas hangs on its camera. None: the parent's again.
  void HangOn(Transform* base);

  // Version changes with every change of the world placement; it lets others notice a move cheaply.
  unsigned Version() const;

 private:
  friend class SceneObject;
  void Moved();  // this placement and those of all below it are stale
  const Transform* Base() const;

  SceneObject& owner_;
  Vec3 position_;
  Quat rotation_;
  Vec3 scale_ = Vec3::One();
  mutable Affine world_;
  mutable bool stale_ = true;
  unsigned version_ = 1;
  Transform* hangs_on_ = nullptr;
  std::vector<Transform*> hangers_;
};

}  // namespace engine

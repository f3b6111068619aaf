// Damped springs that make the pieces of the board wobble: a landing chip dips, a selected one swells.
//
// An offset spring adds its value to where the frame has put the object. What stays where it was, as a chip does that
// the player holds, wobbles about that place.
#pragma once

#include <cstdint>
#include <limits>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

struct SpringParams {
  constexpr SpringParams() = default;
  constexpr SpringParams(float ttl, float zeta, float omega, float velocity, float value, float target)
      : velocity(velocity), value(value), target(target), zeta(zeta), omega(omega), ttl(ttl) {}

  float velocity = 0, value = 0, target = 0;
  float zeta = 0;   // damping ratio
  float omega = 0;  // angular frequency, 1/s
  float ttl = 0;    // seconds
};

enum class SpringType : std::int32_t { None, Scale, OffsetY, OffsetX };

struct SpringInfo {
  static const SpringInfo empty_spring;

  void Tick(float h);
  bool IsDone() const { return ttl <= 0 || !transform; }

  std::uint32_t id = 0;
  SpringType type = SpringType::None;
  Ref<SceneObject> transform;
  float ttl = 0, velocity = 0, val = 0, target = 0, zeta = 0, omega = 0;

 private:
  void Offset(float Vec3::*axis);

  float offset = 0;                                        // that the object has now
  float placed = std::numeric_limits<float>::quiet_NaN();  // where this has put it
};

class SpringList {
 public:
  // The AddUnique functions keep at most one spring of a type on an object: a further one starts it anew.
  SpringInfo AddUniqueOffsetScale(SceneObject& transform, const SpringParams& params);
  SpringInfo AddUniqueOffsetY(SceneObject& transform, const SpringParams& params);
  SpringInfo AddUniqueOffsetX(SceneObject& transform, const SpringParams& params);
  SpringInfo AddUniqueOffset(SpringType type, SceneObject& transform, const SpringParams& params);
  SpringInfo AddSpring(SpringType type, SceneObject& transform, const SpringParams& params);

  SpringInfo Find(SpringType type, const SceneObject& transform) const;  // or empty_spring
  void Save(const SpringInfo& info);
  void Tick(float dt);
  void Remove(const SceneObject& transform);
  bool Has(const SceneObject& transform) const;

  std::uint32_t ids = 0;  // the last one given
  std::vector<SpringInfo> list;
};

}  // namespace game

// Collider2D is a flat shape that can be found by a point. z plays no part; inactive ones are never hit.
#pragma once

#include <vector>

#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "engine/scene/fields.h"

namespace engine {

class Collider2D : public Component {
 public:
  virtual bool ContainsLocal(Vec2 point) const = 0;
  virtual Rect LocalBounds() const = 0;
  bool Contains(Vec2 world) const { return IsMetBy({world.x, world.y, 0}, {0, 0, 1}); }
  bool IsMetBy(Vec3 ray_from, Vec3 ray_along) const;
  Rect Bounds() const;  // in the world

  // FindAll gives the colliders at a point, topmost first: by the draw order of the renderers at or below them, then
  // the younger one.
  static void FindAll(Vec2 world, std::vector<Collider2D*>& hits, unsigned layer_mask = ~0u);
  static void FindAll(Vec3 ray_from, Vec3 ray_along, std::vector<Collider2D*>& hits, unsigned layer_mask = ~0u);
  static Collider2D* Find(Vec2 world, unsigned layer_mask = ~0u);

  void OnEnabled() override;
  void OnDisabled() override;
};

class BoxCollider2D : public Collider2D {
 public:
  static constexpr const char* NAME = "box_collider";

  bool ContainsLocal(Vec2 point) const override;
  Rect LocalBounds() const override;

  static void Fields(auto& field) {
    field("size", &BoxCollider2D::size);
    field("offset", &BoxCollider2D::offset);
  }

  Vec2 size;  // 0: what the renderer on its object covers when the collider is made, or one unit
  Vec2 offset;

  void OnCreated() override;
};

class PolygonCollider2D : public Collider2D {
 public:
  static constexpr const char* NAME = "polygon_collider";

  bool ContainsLocal(Vec2 point) const override;
  Rect LocalBounds() const override;

  static void Fields(auto& field) { field("points", &PolygonCollider2D::points); }

  std::vector<Vec2> points;
};

}  // namespace engine

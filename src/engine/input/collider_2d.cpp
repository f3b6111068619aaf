/*
 * Finds the flat shapes that a point or a ray meets. Enabled colliders enter themselves in the
 * Stage's list, and FindAll goes through it, keeps those on the wanted layers that IsMetBy
 * accepts, and sorts them topmost first. IsMetBy takes the ray into the collider's own space and
 * leaves the question of the outline to ContainsLocal of the box or polygon.
 */
#include "engine/input/collider_2d.h"

#include <algorithm>

#include "engine/device/stage.h"
#include "engine/drawing/renderer.h"
#include "engine/scene/scene_object.h"

namespace engine {
namespace {

// A collider is ranked by a renderer on or below its object. Without one it gets -1 and its
// instance id, which tells two such colliders apart.
DrawPlace PlaceOf(const Collider2D& collider) {
  const Renderer* renderer = collider.Owner().GetInChildren<Renderer>();
  return renderer ? engine::PlaceOf(*renderer) : DrawPlace{-1, 0, 0, collider.InstanceId()};
}

}  // namespace

void Collider2D::OnEnabled() {
  Stage::Get().colliders.push_back(this);
}
// The list holds plain pointers, so a collider that stayed in it after its end would be followed
// by the next search.
void Collider2D::OnDisabled() {
  std::erase(Stage::Get().colliders, this);
}

Rect Collider2D::Bounds() const {
  return BoundsOf(LocalBounds(), Placement());
}

bool Collider2D::IsMetBy(Vec3 ray_from, Vec3 ray_along) const {
  const Affine& place = Placement().ToWorld();
  // Parallel or zero axes span no area, and such a placement has no inverse.
  if (Cross(place.x, place.y) == Vec3()) return false;  // without a size
  const Affine to_local = place.Inverse();
  const Vec3 from = to_local.Point(ray_from), along = to_local.Direction(ray_along);
  if (std::abs(along.z) < 1e-9f) return false;
  // The ray is followed to z = 0: from.z = 6 and along.z = -2 give a factor of -3, and 6 - 6 = 0.
  // The sign isn't checked, so a shape behind the start counts too; that is how a search by point
  // reaches any depth.
  return ContainsLocal((from - along * (from.z / along.z)).XY());
}

void Collider2D::FindAll(Vec2 world, std::vector<Collider2D*>& hits, unsigned layer_mask) {
  FindAll({world.x, world.y, 0}, {0, 0, 1}, hits, layer_mask);
}

void Collider2D::FindAll(Vec3 ray_from, Vec3 ray_along, std::vector<Collider2D*>& hits, unsigned layer_mask) {
  hits.clear();
  // Bit n of the mask stands for layer n: a mask of 8 lets layer 3 through.
  for (Collider2D* collider : Stage::Get().colliders)
    if (layer_mask >> collider->Owner().Layer() & 1 && collider->IsMetBy(ray_from, ray_along)) hits.push_back(collider);
  std::sort(hits.begin(), hits.end(),
            [](const Collider2D* a, const Collider2D* b) { return PlaceOf(*b) < PlaceOf(*a); });
}

Collider2D* Collider2D::Find(Vec2 world, unsigned layer_mask) {
  static std::vector<Collider2D*> hits;
  FindAll(world, hits, layer_mask);
  return hits.empty() ? nullptr : hits.front();
}

void BoxCollider2D::OnCreated() {
  // If either side is missing, both are replaced. A renderer covering 2 x 3 from (0, 0) gives that
  // size and the offset (1, 1.5); without one the box is 1 x 1 and keeps its offset.
  if (size.x > 0 && size.y > 0) return;
  const Renderer* renderer = Owner().Get<Renderer>();
  const Rect covered = renderer ? renderer->LocalBounds() : Rect{};
  const bool is_something = covered.width > 0 && covered.height > 0;
  size = is_something ? Vec2{covered.width, covered.height} : Vec2{1, 1};
  if (is_something) offset = covered.Center();
}

Rect BoxCollider2D::LocalBounds() const {
  return {offset.x - size.x / 2, offset.y - size.y / 2, size.x, size.y};
}
bool BoxCollider2D::ContainsLocal(Vec2 point) const {
  return LocalBounds().Contains(point);
}

Rect PolygonCollider2D::LocalBounds() const {
  if (points.empty()) return {};
  Vec2 low = points[0], high = low;
  for (const Vec2 point : points) {
    low = {std::min(low.x, point.x), std::min(low.y, point.y)};
    high = {std::max(high.x, point.x), std::max(high.y, point.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// A ray to the right leaves through an odd number of sides.
bool PolygonCollider2D::ContainsLocal(Vec2 point) const {
  bool is_inside = false;
  // Starting with the last point closes the outline. With no points size() - 1 wraps, but the loop
  // never runs.
  for (std::size_t i = 0, before = points.size() - 1; i < points.size(); before = i++) {
    const Vec2 a = points[i], b = points[before];
    // The first test takes sides with one end above the point's height and one not, so a shared
    // corner isn't counted twice and a.y - b.y can't be 0. In a square from 0 to 2, the point (1,
    // 1) has one such side to its right and is inside.
    if ((a.y > point.y) != (b.y > point.y) && point.x < a.x + (b.x - a.x) * (point.y - a.y) / (b.y - a.y))
      is_inside = !is_inside;
  }
  return is_inside;
}

}  // namespace engine

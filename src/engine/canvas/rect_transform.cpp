/*
 * Works out a rectangle's size and place from its parent's, and hands changes down the tree.
 * Setters store their value and call Refresh, which moves the object along with its anchor point,
 * computes the size and lets PassOn refresh the children. The anchored position isn't stored: it
 * is the local position less anchor_point_, so that field must match the place last given. While a
 * canvas drives the rectangle, Refresh does nothing.
 */
#include "engine/canvas/rect_transform.h"

#include "engine/scene/scene_object.h"

namespace engine {

void RectTransform::OnCreated() {
  Refresh();
}
void RectTransform::OnEnabled() {
  Refresh();
}

void RectTransform::OnParentChanged(Keep keep) {
  if (driven_) return;
  // Takes over the new parent's anchor point beforehand, so that Refresh sees no difference and
  // leaves the object in place. Otherwise Refresh moves it and the anchored position stays.
  if (keep == Keep::World) anchor_point_ = AnchorPoint(ParentRect());
  Refresh();
}

void RectTransform::SetAnchors(Vec2 min, Vec2 max) {
  anchor_min_ = min;
  anchor_max_ = max;
  Refresh();
}

// The rectangle moves, the anchored position stays.
void RectTransform::SetPivot(Vec2 pivot) {
  pivot_ = pivot;
  Refresh();
}

Vec2 RectTransform::AnchoredPosition() const {
  return Placement().LocalPosition().XY() - anchor_point_;
}

void RectTransform::SetAnchoredPosition(Vec2 position) {
  // Brings anchor_point_ up to date before the position is counted from it.
  Refresh();
  Transform& here = Placement();
  here.SetLocalPosition({anchor_point_ + position, here.LocalPosition().z});
}

void RectTransform::SetSizeDelta(Vec2 delta) {
  size_delta_ = delta;
  Refresh();
}

void RectTransform::SetSize(Vec2 size) {
  const Rect parent = ParentRect();
  const Vec2 anchors = anchor_max_ - anchor_min_;
  // The reverse of the sum in Refresh: for a width of 300 in a parent of 400 with anchors at 0 and
  // 1, the delta is -100.
  SetSizeDelta({size.x - parent.width * anchors.x, size.y - parent.height * anchors.y});
}

void RectTransform::SetOffsets(Insets inside) {
  SetSizeDelta({-inside.Width(), -inside.Height()});
  // The pivot's share of the insets: 10 on the left and 30 on the right give 10 with a pivot of 0,
  // and -10 with one of 0.5.
  SetAnchoredPosition(
      {inside.left * (1 - pivot_.x) - inside.right * pivot_.x, inside.bottom * (1 - pivot_.y) - inside.top * pivot_.y});
}

std::array<Vec3, 4> RectTransform::WorldCorners() const {
  const Rect rect = LocalRect();
  const Affine& world = Placement().ToWorld();
  return {world.Point({rect.x, rect.y}), world.Point({rect.x, rect.Top()}), world.Point({rect.Right(), rect.Top()}),
          world.Point({rect.Right(), rect.y})};
}

bool RectTransform::Contains(Vec3 world) const {
  return LocalRect().Contains(Placement().PointToLocal(world).XY());
}

Rect RectTransform::ParentRect() const {
  const SceneObject* parent = Owner().Parent();
  const RectTransform* above = parent ? parent->Get<RectTransform>() : nullptr;
  return above ? above->LocalRect() : Rect{};
}

// AnchorPoint is where an anchored position of 0 puts the pivot, in the parent's space.
Vec2 RectTransform::AnchorPoint(Rect parent) const {
  const Vec2 between{anchor_min_.x + (anchor_max_.x - anchor_min_.x) * pivot_.x,
                     anchor_min_.y + (anchor_max_.y - anchor_min_.y) * pivot_.y};
  return {parent.x + parent.width * between.x, parent.y + parent.height * between.y};
}

void RectTransform::Refresh() {
  if (driven_) return;
  const Rect parent = ParentRect();
  const Vec2 anchor_point = AnchorPoint(parent);
  if (anchor_point.x != anchor_point_.x || anchor_point.y != anchor_point_.y) {
    Transform& here = Placement();
    // Moves by the difference rather than to a fixed place, so a position written from outside
    // keeps its distance from the anchors.
    here.SetLocalPosition(here.LocalPosition() + Vec3(anchor_point - anchor_point_));
    anchor_point_ = anchor_point;
  }
  size_ = {parent.width * (anchor_max_.x - anchor_min_.x) + size_delta_.x,
           parent.height * (anchor_max_.y - anchor_min_.y) + size_delta_.y};
  PassOn();
}

// Anchors and size delta are kept but have no effect until Release. The pivot is overwritten and
// stays so afterwards.
void RectTransform::Drive(Vec2 size, Vec2 pivot) {
  driven_ = true;
  size_ = size;
  pivot_ = pivot;
  PassOn();
}

void RectTransform::Release() {
  if (!driven_) return;
  driven_ = false;
  Refresh();
}

void RectTransform::PassOn() {
  const Rect now = LocalRect();
  // Ends the descent where neither size nor pivot has changed the rectangle. A child without a
  // RectTransform ends it as well, for what lies below it.
  if (now == passed_on_) return;
  passed_on_ = now;
  for (int i = 0; i < Owner().ChildCount(); ++i)
    if (RectTransform* below = Owner().Child(i).Get<RectTransform>()) below->Refresh();
}

}  // namespace engine

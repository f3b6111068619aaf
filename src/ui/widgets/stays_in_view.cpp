/*
 * Each update brings the canvas corners into the parent's space and moves the rectangle along x
 * alone: centred on the parent's origin if that fits, else pushed inward to keep MARGIN from the
 * edge.
 */
#include "ui/widgets/stays_in_view.h"

#include <algorithm>

#include "common/object_tree.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/rect_transform.h"

namespace game {

void StaysInView::Update() {
  const auto* canvas = Owner().GetInParents<Canvas>();
  if (!canvas) return;
  const auto corners = AsComponent<RectTransform>(canvas->Root().Owner()).WorldCorners();
  const Transform& parent = Owner().Parent()->transform;
  const float left = parent.PointToLocal(corners.front()).x + MARGIN;
  const float right = parent.PointToLocal(corners.back()).x - MARGIN;
  auto& rect = AsComponent<RectTransform>(Owner());
  const Rect own = rect.LocalRect();
  const float middle = -own.Center().x;  // where it stands if there is room
  const Vec3 place = Placement().LocalPosition();
  // The left bound is applied last, so a rectangle too wide for the screen keeps its left edge in
  // view.
  Placement().SetLocalPosition({std::max(std::min(middle, right - own.Right()), left - own.x), place.y, place.z});
}

}  // namespace game

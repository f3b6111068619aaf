// RectTransform gives a scene object a rectangle that hangs on its parent's: on a point of it, or stretched
// along it.
//
// Everything below follows at once when a rectangle changes, so positions read right afterwards are the new
// ones. The object's own position may be written as well (tweens do): the anchored position is read from it.
#pragma once

#include <array>

#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "engine/scene/fields.h"

namespace engine {

class RectTransform : public Component {
 public:
  static constexpr const char* NAME = "rect";

  // Anchors lie in 0..1 of the parent's rectangle. Where the two differ, the rectangle stretches.
  Vec2 AnchorMin() const { return anchor_min_; }
  Vec2 AnchorMax() const { return anchor_max_; }
  void SetAnchors(Vec2 min, Vec2 max);
  void SetAnchorMin(Vec2 min) { SetAnchors(min, anchor_max_); }
  void SetAnchorMax(Vec2 max) { SetAnchors(anchor_min_, max); }
  // Pivot is the point of the rectangle, in 0..1, that lies on the object's position.
  Vec2 Pivot() const { return pivot_; }
  void SetPivot(Vec2 pivot);
  // AnchoredPosition counts from the anchors' point at the pivot.
  Vec2 AnchoredPosition() const;
  void SetAnchoredPosition(Vec2 position);
  // SizeDelta is the size beyond the anchors' own distance; it is the size itself where the anchors coincide.
  Vec2 SizeDelta() const { return size_delta_; }
  void SetSizeDelta(Vec2 delta);
  void SetSize(Vec2 size);
  // SetOffsets is for stretched rectangles: it takes distances from the anchors' rectangle.
  void SetOffsets(Insets inside);
  void Fill() { SetAnchors({0, 0}, {1, 1}), SetOffsets({}); }

  Vec2 Size() const { return size_; }
  Rect LocalRect() const { return {-pivot_.x * size_.x, -pivot_.y * size_.y, size_.x, size_.y}; }
  std::array<Vec3, 4> WorldCorners() const;  // bottom left, top left, top right, bottom right
  bool Contains(Vec3 world) const;           // z plays no part

  static void Fields(auto& field) {
    field("anchor_min", &RectTransform::AnchorMin, &RectTransform::SetAnchorMin);
    field("anchor_max", &RectTransform::AnchorMax, &RectTransform::SetAnchorMax);
    field("pivot", &RectTransform::Pivot, &RectTransform::SetPivot);
    field("size", &RectTransform::SizeDelta, &RectTransform::SetSizeDelta);
    field("position", &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition);
  }

  // Refresh takes the parent's rectangle as it is now, and passes its own on. It is called where a rectangle may have
  // changed.
  void Refresh();
  // Drive lets canvases place their own rectangle.
  void Drive(Vec2 size, Vec2 pivot);
  void Release();

  void OnCreated() override;
  void OnEnabled() override;
  void OnParentChanged(Keep keep) override;

 private:
  Rect ParentRect() const;
  Vec2 AnchorPoint(Rect parent) const;
  void PassOn();

  Vec2 anchor_min_{0.5f, 0.5f}, anchor_max_{0.5f, 0.5f};
  Vec2 pivot_{0.5f, 0.5f};
  Vec2 size_delta_{100, 100};
  Vec2 size_{100, 100};
  Vec2 anchor_point_;    // in the parent's space, as last placed
  Rect passed_on_;       // the rectangle as the children last saw it
  bool driven_ = false;  // by its canvas
};

}  // namespace engine

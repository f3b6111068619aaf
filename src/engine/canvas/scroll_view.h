// ScrollView moves its content under the finger; ScrollBar shows how far, and serves as a progress bar as
// well.
#pragma once

#include "engine/base/listeners.h"
#include "engine/canvas/rect_transform.h"
#include "engine/input/pointer_events.h"
#include "engine/scene/component.h"
#include "engine/scene/fields.h"

namespace engine {

enum class BarFrom { Left, Right, Bottom, Top };
constexpr auto NamesOf(BarFrom) {
  return Names("left", "right", "bottom", "top");
}

class ScrollBar : public Component, public PointerDownHandler, public DragHandler {
 public:
  static constexpr const char* NAME = "scroll_bar";

  float Size() const { return size_; }
  void SetSize(float size);  // of the handle, clamped to 0..1; no event
  float Value() const { return value_; }
  void SetValue(float value);  // where the handle stands, 0..1

  void OnPointerDown(PointerEvent& event) override { OnDrag(event); }
  void OnDrag(PointerEvent& event) override;

  static void Fields(auto& field) {
    field("handle", &ScrollBar::handle);
    field("from", &ScrollBar::from);
    field("size", &ScrollBar::Size, &ScrollBar::SetSize);
    field("value", &ScrollBar::Value, &ScrollBar::SetValue);
    field("interactable", &ScrollBar::interactable);
  }

  Ref<RectTransform> handle;
  BarFrom from = BarFrom::Left;
  bool interactable = false;
  Listeners<float> on_changed;

  void OnEnabled() override { PlaceHandle(); }
  void Rebind(const CloneMap& map) override;

 private:
  void PlaceHandle();
  float size_ = 1, value_ = 0;
};

class ScrollView : public Component,
                   public PointerDownHandler,
                   public BeginDragHandler,
                   public DragHandler,
                   public EndDragHandler,
                   public ScrollHandler {
 public:
  static constexpr const char* NAME = "scroll_view";

  // A normalised position is 0 at the left and bottom, 1 at the right and top.
  Vec2 NormalizedPosition() const;
  void SetNormalizedPosition(Vec2 position);
  float HorizontalPosition() const { return NormalizedPosition().x; }
  float VerticalPosition() const { return NormalizedPosition().y; }
  void SetHorizontalPosition(float x);
  void SetVerticalPosition(float y);
  Vec2 Velocity() const { return velocity_; }
  RectTransform& View() const;  // the viewport, or its own rectangle

  void OnPointerDown(PointerEvent& event) override;
  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;
  void OnScroll(PointerEvent& event) override;

  static void Fields(auto& field) {
    field("content", &ScrollView::content);
    field("viewport", &ScrollView::viewport);
    field("horizontal", &ScrollView::horizontal);
    field("vertical", &ScrollView::vertical);
    field("inertia", &ScrollView::inertia);
    field("elastic", &ScrollView::elastic);
    field("elasticity", &ScrollView::elasticity);
    field("deceleration_rate", &ScrollView::deceleration_rate);
    field("horizontal_bar", &ScrollView::horizontal_bar);
    field("vertical_bar", &ScrollView::vertical_bar);
  }

  Ref<RectTransform> content, viewport;
  bool horizontal = false, vertical = true;
  bool inertia = true;
  bool elastic = true;               // may be pulled beyond its end, and comes back
  float elasticity = 0.1f;           // about the seconds that coming back takes
  float deceleration_rate = 0.135f;  // the share of its speed that is left after a second
  float scroll_step = 60;
  Ref<ScrollBar> horizontal_bar, vertical_bar;
  Listeners<Vec2> on_moved;
  Listeners<PointerEvent&> on_begin_drag, on_end_drag;

  void OnEnabled() override;
  void OnDisabled() override;
  void LateUpdate() override;
  void Rebind(const CloneMap& map) override;

 private:
  struct Span {
    Vec2 low, high;
  };  // where the content's position may be
  Span Room() const;
  void MoveContent(Vec2 position);
  float Glide(float at, float& velocity, bool moves, float low, float high, float delta) const;
  void ShowBars();

  Vec2 velocity_, drag_content_, drag_pointer_, last_position_;
  bool is_dragged_ = false;
};

}  // namespace engine

/*
 * Lets the pointer drag, throw and wheel content behind a masked view, and places and drags the
 * bars beside it. The pointer handlers write the content's local position at once, measured
 * against the span from Room, while LateUpdate takes the speed during a drag, lets the content
 * glide or spring back afterwards, refreshes the bars and then tells the listeners. They share
 * last_position_: whatever moved the content since the last frame shows as a difference from it.
 * Refreshing a bar raises no on_changed, so it is not mistaken for a drag of the bar.
 */
#include "engine/canvas/scroll_view.h"

#include <algorithm>
#include <cmath>

#include "engine/base/curve.h"
#include "engine/canvas/canvas.h"
#include "engine/drawing/camera.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"

namespace engine {
namespace {

// PointIn tells where the pointer is in a rectangle's space.
Vec2 PointIn(const RectTransform& rectangle, const PointerEvent& event) {
  const Camera* camera = event.camera ? event.camera.Get() : Camera::OfInterface();
  if (!camera) return {};
  return rectangle.Placement().PointToLocal(camera->ScreenToWorld({event.position.x, event.position.y, 0})).XY();
}

// ShareOf takes 0 / 0, a share of nothing, for 0.
float ShareOf(float value) {
  return value > 0 ? std::min(value, 1.0f) : 0;
}

}  // namespace

void ScrollBar::SetSize(float size) {
  size_ = ShareOf(size);
  PlaceHandle();
}

void ScrollBar::SetValue(float value) {
  value_ = ShareOf(value);
  PlaceHandle();
}

// Changing `handle` or `from` directly moves nothing until the next SetSize, SetValue or OnEnabled
// comes through here.
void ScrollBar::PlaceHandle() {
  if (!handle) return;
  float low = value_ * (1 - size_), high = low + size_;
  // Mirrors the span for bars that start at the far side: value 0.25 and size 0.2 give 0.2 to 0.4,
  // which becomes 0.6 to 0.8.
  if (from == BarFrom::Right || from == BarFrom::Top) low = 1 - std::exchange(high, 1 - low);
  const bool is_level = from == BarFrom::Left || from == BarFrom::Right;
  handle->SetAnchors(is_level ? Vec2{low, 0} : Vec2{0, low}, is_level ? Vec2{high, 1} : Vec2{1, high});
  handle->Owner().SetActive(size_ > 0);  // a picture with round ends is never quite empty
}

void ScrollBar::OnDrag(PointerEvent& event) {
  const auto* own = Owner().Get<RectTransform>();
  if (!interactable || !own || size_ >= 1) return;
  const Rect rect = own->LocalRect();
  const Vec2 at = PointIn(*own, event);
  const bool is_level = from == BarFrom::Left || from == BarFrom::Right;
  float along = is_level ? (at.x - rect.x) / rect.width : (at.y - rect.y) / rect.height;
  if (from == BarFrom::Right || from == BarFrom::Top) along = 1 - along;
  // Puts the middle of the handle under the pointer by undoing the sum in PlaceHandle: size 0.2
  // and along 0.5 give value 0.5, a handle from 0.4 to 0.6. A full-size handle was turned away
  // above, as it would divide by zero here.
  SetValue((along - size_ / 2) / (1 - size_));
  on_changed(value_);
}

void ScrollBar::Rebind(const CloneMap& map) {
  handle = map(handle);
}

RectTransform& ScrollView::View() const {
  return viewport ? *viewport : Owner().GetOrAdd<RectTransform>();
}

void ScrollView::OnEnabled() {
  if (viewport)
    viewport->Owner().GetOrAdd<RectMask>();
  else
    Owner().GetOrAdd<RectMask>();
  // Without this the first LateUpdate would report a move that nobody made.
  if (content) last_position_ = content->Placement().LocalPosition().XY();
}

void ScrollView::OnDisabled() {
  // OnDrag does nothing from here on until another OnBeginDrag.
  is_dragged_ = false;
  velocity_ = {};
}

// Room tells where the content's position may be: from its far end at the view's far end to its near end at the near
// one. Content that is smaller than the view stays at its left and top.
ScrollView::Span ScrollView::Room() const {
  const Rect view = View().LocalRect(), inner = content->LocalRect();
  const Vec3 scale = content->Placement().LocalScale();
  // A view from 0 to 100 with content from 0 to 250 at scale 1 gives -150 to 0. Callers check
  // `content` first, and rely on low <= high, which std::clamp needs.
  Span room{{view.Right() - inner.Right() * scale.x, view.Top() - inner.Top() * scale.y},
            {view.x - inner.x * scale.x, view.y - inner.y * scale.y}};
  if (room.low.x > room.high.x) room.low.x = room.high.x;
  if (room.low.y > room.high.y) room.high.y = room.low.y;
  return room;
}

Vec2 ScrollView::NormalizedPosition() const {
  if (!content) return {};
  const Span room = Room();
  const Vec2 at = content->Placement().LocalPosition().XY(), size = room.high - room.low;
  // The content moves against the position: at -150 in a span of -150 to 0 it shows its top, which
  // is 1. An axis without room counts as left or top, as Room places it.
  return {size.x > 0 ? (room.high.x - at.x) / size.x : 0, size.y > 0 ? (room.high.y - at.y) / size.y : 1};
}

void ScrollView::SetNormalizedPosition(Vec2 position) {
  if (!content) return;
  const Span room = Room();
  velocity_ = {};
  // The position is not clamped. Outside 0..1 the content lands beyond an end, and Glide brings it
  // back if that axis may move.
  MoveContent(
      {room.high.x - position.x * (room.high.x - room.low.x), room.high.y - position.y * (room.high.y - room.low.y)});
}

void ScrollView::SetHorizontalPosition(float x) {
  SetNormalizedPosition({x, NormalizedPosition().y});
}
void ScrollView::SetVerticalPosition(float y) {
  SetNormalizedPosition({NormalizedPosition().x, y});
}

void ScrollView::MoveContent(Vec2 position) {
  Transform& at = content->Placement();
  at.SetLocalPosition({position, at.LocalPosition().z});
}

void ScrollView::OnPointerDown(PointerEvent&) {
  velocity_ = {};
}

void ScrollView::OnBeginDrag(PointerEvent& event) {
  if (!content) return;
  is_dragged_ = true;
  drag_content_ = content->Placement().LocalPosition().XY();
  drag_pointer_ = PointIn(View(), event);
  on_begin_drag(event);
}

void ScrollView::OnDrag(PointerEvent& event) {
  if (!content || !is_dragged_) return;
  // Measured from where the drag began, not from the last event, so pulling beyond an end and
  // returning retraces the same path.
  const Vec2 moved = PointIn(View(), event) - drag_pointer_;
  const Span room = Room();
  const Vec2 view = View().Size();
  // Beyond the end the content follows the finger less and less.
  const auto follow = [this](float wanted, float low, float high, float view_size) {
    const float inside = std::clamp(wanted, low, high), beyond = wanted - inside;
    if (!elastic || beyond == 0) return inside;
    // Approaches the view's size but never reaches it: in a view of 100, a pull of 100 beyond the
    // end shows about 35, and a pull of 1000 about 85.
    return inside + std::copysign((1 - 1 / (std::abs(beyond) * 0.55f / view_size + 1)) * view_size, beyond);
  };
  Vec2 at = content->Placement().LocalPosition().XY();
  if (horizontal) at.x = follow(drag_content_.x + moved.x, room.low.x, room.high.x, view.x);
  if (vertical) at.y = follow(drag_content_.y + moved.y, room.low.y, room.high.y, view.y);
  MoveContent(at);
}

void ScrollView::OnEndDrag(PointerEvent& event) {
  is_dragged_ = false;
  if (!inertia) velocity_ = {};
  on_end_drag(event);
}

void ScrollView::OnScroll(PointerEvent& event) {
  if (!content) return;
  const Span room = Room();
  Vec2 at = content->Placement().LocalPosition().XY();
  // The wheel serves one axis, the vertical one first. A positive step leads to the top or to the
  // left, hence the opposite signs.
  if (vertical)
    at.y = std::clamp(at.y - event.scroll.y * scroll_step, room.low.y, room.high.y);
  else if (horizontal)
    at.x = std::clamp(at.x + event.scroll.y * scroll_step, room.low.x, room.high.x);
  velocity_ = {};
  MoveContent(at);
}

void ScrollView::LateUpdate() {
  if (!content) return;
  const float delta = Scenes::Get().clock.unscaled_delta;
  Vec2 at = content->Placement().LocalPosition().XY();
  // A frame without time would divide by zero below. last_position_ stays as it was, so a move
  // made meanwhile is reported in a later frame.
  if (delta <= 0) return;
  if (is_dragged_) {
    const Vec2 speed = (at - last_position_) / delta;
    // Blends in a part of the newest speed, a sixth at 60 frames a second, so one uneven frame
    // does not decide the throw. The limit of 1 keeps a long frame from overshooting.
    velocity_ = velocity_ + (speed - velocity_) * std::min(1.f, 10 * delta);
  } else {
    const Span room = Room();
    at.x = Glide(at.x, velocity_.x, horizontal, room.low.x, room.high.x, delta);
    at.y = Glide(at.y, velocity_.y, vertical, room.low.y, room.high.y, delta);
    if (at.x != content->Placement().LocalPosition().x || at.y != content->Placement().LocalPosition().y)
      MoveContent(at);
  }
  // Done even when nothing moved, since the sizes of view and content may have changed.
  if (horizontal_bar || vertical_bar) ShowBars();
  if (!(at == last_position_)) on_moved(NormalizedPosition());
  last_position_ = content->Placement().LocalPosition().XY();  // where the listeners have left it
}

// Glide moves one axis after the finger has left: it runs out, and comes back from beyond an end.
float ScrollView::Glide(float at, float& velocity, bool moves, float low, float high, float delta) const {
  if (!moves) return at;
  const float inside = std::clamp(at, low, high);
  if (inside != at) {
    const float back = SmoothDamp(at, inside, velocity, elasticity, delta);
    // The last half unit is skipped, so the spring comes to an end. Content that is not elastic
    // goes to its end at once. Neither needs `inertia`.
    if (elastic && std::abs(inside - back) >= 0.5f) return back;
    velocity = 0;
    return inside;
  }
  if (velocity == 0 || !inertia) return at;
  // The power makes the slowing independent of the frame rate: at a rate of 0.135, a speed of 1000
  // is 135 after a second, and stops below 5 after about 2.6 seconds.
  velocity *= std::pow(deceleration_rate, delta);
  if (std::abs(velocity) < 5) velocity = 0;
  return elastic ? at + velocity * delta : std::clamp(at + velocity * delta, low, high);
}

void ScrollView::ShowBars() {
  const Vec2 view = View().Size(), inner = content->Size(), position = NormalizedPosition();
  if (horizontal_bar) {
    // A view of 100 on content of 250 gives a handle of 0.4. Larger shares are clamped to 1, where
    // the bar takes no drags.
    horizontal_bar->SetSize(inner.x > 0 ? view.x / inner.x : 1);
    horizontal_bar->SetValue(position.x);
  }
  if (vertical_bar) {
    vertical_bar->SetSize(inner.y > 0 ? view.y / inner.y : 1);
    vertical_bar->SetValue(position.y);
  }
}

void ScrollView::Rebind(const CloneMap& map) {
  content = map(content);
  viewport = map(viewport);
  horizontal_bar = map(horizontal_bar);
  vertical_bar = map(vertical_bar);
}

}  // namespace engine

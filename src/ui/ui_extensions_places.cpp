// Placing slots, and scrolling to them.
#include <algorithm>
#include <cmath>

#include "engine/base/easing.h"
#include "engine/base/numbers.h"
#include "engine/canvas/scroll_view.h"
#include "engine/scene/scene.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui_extensions.h"

namespace game::UIExtensions {
namespace {

float Along(Axis axis, Vec2 value) {
  return axis == Axis::Vertical ? value.y : value.x;
}

void SetScrollPosition(ScrollView& scroll, Axis axis, float position) {
  if (axis == Axis::Vertical)
    scroll.SetVerticalPosition(Clamp01(position));
  else
    scroll.SetHorizontalPosition(Clamp01(position));
}

}  // namespace

float GetX(const SceneObject& object) {
  return object.transform.LocalPosition().x;
}

void SetX(SceneObject& object, float x) {
  const Vec3 position = object.transform.LocalPosition();
  object.transform.SetLocalPosition({x, position.y, position.z});
}

void SetY(SceneObject& object, float y) {
  const Vec3 position = object.transform.LocalPosition();
  object.transform.SetLocalPosition({position.x, y, position.z});
}

void AlignUISlots(const std::vector<SceneObject*>& slots) {
  if (slots.size() < 2) return;
  const float first = GetX(*slots.front());
  const float step = std::ceil((GetX(*slots.back()) - first) / static_cast<float>(slots.size() - 1));
  auto x = static_cast<float>(Round(first + static_cast<float>(CountInactive(slots)) * 0.5f * step));
  for (SceneObject* slot : slots) {
    if (!slot->IsActiveSelf()) continue;
    SetX(*slot, x);
    x += step;
  }
}

int CountInactive(const std::vector<SceneObject*>& slots) {
  return static_cast<int>(std::ranges::count(slots, false, &SceneObject::IsActiveSelf));
}

void SetIndex(SceneObject& object, std::uint32_t index) {
  AddComponentOnce<IdRef>(object).id = index;
}

std::uint32_t GetIndex(SceneObject& object) {
  return AsComponent<IdRef>(object).id;
}

Place InstanceChild(SceneObject& container, const std::string& layout, std::string name) {
  SceneObject& instance = *Assets::Request(layout);
  instance.SetName(std::move(name));
  instance.SetParent(&container, Keep::Local);
  instance.transform.SetLocalScale(Vec3::One());
  instance.transform.SetLocalPosition({});
  return container;
}

Rect TransformBoundsTo(const RectTransform* source, const Transform& target) {
  if (!source) return {};
  const auto corners = source->WorldCorners();
  Vec2 low = target.PointToLocal(corners.front()).XY(), high = low;
  for (const Vec3& corner : corners) {
    const Vec3 point = target.PointToLocal(corner);
    low = {std::min(low.x, point.x), std::min(low.y, point.y)};
    high = {std::max(high.x, point.x), std::max(high.y, point.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

float NormalizeScrollDistance(const ScrollView& scroll, Axis axis, float distance) {
  const RectTransform& view = scroll.View();
  const Rect content = TransformBoundsTo(scroll.content.Get(), view.Placement());
  const float hidden = Along(axis, Vec2{content.width, content.height} - view.Size());
  return hidden > 0 ? distance / hidden : 0;
}

float GetTargetScrollPosition(const ScrollView& scroll, const RectTransform& target, Axis axis) {
  const RectTransform& view = scroll.View();
  const Vec2 way = view.LocalRect().Center() - TransformBoundsTo(&target, view.Placement()).Center();
  return Clamp01(Along(axis, scroll.NormalizedPosition()) - NormalizeScrollDistance(scroll, axis, Along(axis, way)));
}

void ScrollTo(ScrollView& scroll, UIWindowBase* window, RectTransform& target, Axis axis, float time) {
  if (!window) return;
  if (time > 0)
    window->StartRoutine(DoScrollTo(&scroll, window, &target, axis, time));
  else
    SetScrollPosition(scroll, axis, GetTargetScrollPosition(scroll, target, axis));
}

void ScrollTo(ScrollView& scroll, Component* host, RectTransform& target, Axis axis, float time) {
  if (!host) return;
  if (time > 0)
    host->StartRoutine(DoScrollTo(&scroll, &target, axis, time));
  else
    SetScrollPosition(scroll, axis, GetTargetScrollPosition(scroll, target, axis));
}

Task<void> DoScrollTo(Ref<ScrollView> scroll, Ref<UIWindowBase> window, Ref<RectTransform> target, Axis axis,
                      float time) {
  co_await NextFrame{};
  while (window && window->anims && window->anims->is_playing_blocking_close_animation) co_await NextFrame{};
  co_await DoScrollTo(scroll, target, axis, time);
}

Task<void> DoScrollTo(Ref<ScrollView> scroll, Ref<RectTransform> target, Axis axis, float time) {
  if (!scroll || !target) co_return;
  const float from = Along(axis, scroll->NormalizedPosition());
  const float to = GetTargetScrollPosition(*scroll, *target, axis);
  for (float t = 0; scroll && t < time;) {
    SetScrollPosition(*scroll, axis, Lerp(from, to, Ease(Easing::QuadraticEaseInOut, t, time)));
    t += Scenes::Get().clock.delta;
    co_await NextFrame{};
  }
  if (scroll) SetScrollPosition(*scroll, axis, to);
}

}  // namespace game::UIExtensions

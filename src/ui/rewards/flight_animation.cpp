/*
 * Flies fly_object along a chain of Bezier curves, cut into vertices that carry their distance
 * from the start, so that easing_curve alone sets the pace and not the shape of the curves. Flight
 * starts it, Update moves it, and DoFlight waits until Update clears is_flying.
 */
#include "ui/rewards/flight_animation.h"

#include <algorithm>
#include <utility>

#include "engine/scene/scene.h"
#include "script/nodes/flow_nodes.h"

namespace game {

void FlightAnimationPoint::Rebind(const CloneMap& copy) {
  in_tangent = copy(in_tangent);
  out_tangent = copy(out_tangent);
}

// The path is made at the first flight and kept, so points moved later don't change it. With an
// empty path the object is shown but doesn't fly.
void FlightAnimation::Flight() {
  if (!std::exchange(has_flown, true)) UpdatePath();
  total_time = 0;
  is_flying = !path.empty();
  fly_object->SetActive(true);
  if (is_flying) fly_object->transform.SetPosition(PositionAt(0));
}

Task<void> FlightAnimation::DoFlight() {
  Flight();
  // The Ref ends the wait if the animation is destroyed between frames.
  for (const Ref<FlightAnimation> flight = this; flight && flight->is_flying;) co_await NextFrame{};
}

NodePtr FlightAnimation::MakeScriptTask() {
  return MakeNode<SysScript::PerformCoroutineTask>([flight = Ref(this)] { return flight->DoFlight(); }, this);
}

void FlightAnimation::UpdatePath() {
  path.clear();
  for (std::size_t i = 0; i + 1 < points.size() && points[i] && points[i + 1]; ++i)
    AddCurve(*points[i], *points[i + 1]);
}

void FlightAnimation::AddCurve(const FlightAnimationPoint& from, const FlightAnimationPoint& to) {
  constexpr int SEGMENTS = 20;
  const Vec3 start = from.point().Position(), leaving = from.out_tangent->transform.Position();
  const Vec3 entering = to.in_tangent->transform.Position(), end = to.point().Position();
  // Curves share their end points, so only the first adds its start: three points give 41
  // vertices.
  if (path.empty()) path.push_back({start, 0});
  for (int i = 1; i <= SEGMENTS; ++i) {
    const Vec3 position = CubicBezier(start, leaving, entering, end, float(i) / SEGMENTS);
    path.push_back({position, path.back().distance + (position - path.back().position).Length()});
  }
}

Vec3 FlightAnimation::PositionAt(float share_of_length) const {
  const float distance = share_of_length * path.back().distance;
  // The next vertex lies strictly beyond distance, so the division below has no zero span. With
  // vertices at 0, 2 and 6, a share of 0.5 is 3: a quarter of the way from 2 to 6.
  const auto next = std::ranges::upper_bound(path, distance, {}, &Vertex::distance);
  if (next == path.begin()) return path.front().position;
  if (next == path.end()) return path.back().position;
  const Vertex& last = next[-1];
  return Lerp(last.position, next->position, (distance - last.distance) / (next->distance - last.distance));
}

void FlightAnimation::Update() {
  if (!is_flying) return;
  total_time = std::min(total_time + Scenes::Get().clock.delta, duration);
  is_flying = fly_object && total_time < duration;
  // The last step takes the easing curve at 1, so a duration of 0 is never divided by.
  if (fly_object) fly_object->transform.SetPosition(PositionAt(easing_curve.At(is_flying ? total_time / duration : 1)));
}

void FlightAnimation::Rebind(const CloneMap& copy) {
  fly_object = copy(fly_object);
  for (auto& point : points) point = copy(point);
}

}  // namespace game

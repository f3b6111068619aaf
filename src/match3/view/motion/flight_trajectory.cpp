#include "match3/view/motion/flight_trajectory.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace game {
namespace {

constexpr float TO_DEGREES = 180 / std::numbers::pi_v<float>;
constexpr Vec3 Z_AXIS{0, 0, 1};

Vec3 OnCircle(Vec3 centre, float radius, float degrees) {
  return {centre.x + radius * std::cos(degrees / TO_DEGREES), centre.y + radius * std::sin(degrees / TO_DEGREES), 0};
}

// TurnTowards points the art's nose at the point; with an offset of 0 the nose is the upper end of the art. An object
// that does not move keeps its heading.
Quat TurnTowards(const SceneObject& moved, Vec3 point, float offset) {
  const Vec3 way = point - moved.transform.Position();
  if (way.XY() == Vec2{}) return moved.transform.Rotation();
  return Quat::AngleAxis(std::atan2(way.y, way.x) * TO_DEGREES - 90 + offset, Z_AXIS);
}

}  // namespace

M3ChipFlightTrajectory& M3ChipFlightTrajectory::ForRocket(float duration, Vec3 from, Vec3 to, float start_angle) {
  auto& rocket = pool.Request<M3RocketFlightTrajectory>();
  rocket.Init(duration, from, to, start_angle);
  return rocket;
}

M3ChipFlightTrajectory& M3ChipFlightTrajectory::ForFeather(float duration, Vec3 from, Vec3 to) {
  auto& feather = pool.Request<M3FeatherFlightTrajectory>();
  feather.Init(duration, from, to, 0);
  return feather;
}

void M3ChipFlightTrajectory::Release(M3ChipFlightTrajectory& trajectory) {
  trajectory.Release();
  pool.Release(&trajectory);
}

void M3ChipFlightTrajectory::Init(float duration, Vec3 from, Vec3 to, float start_angle) {
  travelled_time = 0;
  total_duration = duration;
  InitPath(from, to, start_angle);
  total_len = PathLength();
}

void M3ChipFlightTrajectory::ApplyTo(SceneObject& moved) const {
  const float time_fraction = travelled_time / total_duration;
  const Vec3 point = PointAt(GetDistanceTravelled(time_fraction));
  moved.transform.SetRotation(GetRotation(moved, point, time_fraction));
  moved.transform.SetPosition(point);
}

void M3ChipFlightTrajectory::AddPoint(Vec3 coord) {
  const float step = path.empty() ? 0 : (coord - path.back().coord).XY().Length();
  path.push_back({coord, PathLength() + step});
}

Vec3 M3ChipFlightTrajectory::PointAt(float distance) const {
  const auto next = std::find_if(path.begin() + 1, path.end(),
                                 [&](const Point& point) { return point.distance_along_path >= distance; });
  if (next == path.end()) return path.back().coord;
  const Point& previous = next[-1];
  const float length = next->distance_along_path - previous.distance_along_path;
  return Lerp(previous.coord, next->coord, length == 0 ? 0 : (distance - previous.distance_along_path) / length);
}

namespace {

// The rocket leaves along its heading, goes round this circle, and leaves it where the target lies straight ahead.
struct RocketCircle {
  static constexpr float RADIUS = 1.5f;
  static constexpr float PIVOT_DISTANCE = 2;

  RocketCircle(Vec3 from, Vec3 to, float start_angle) {
    const float heading = start_angle + 45;
    float target = std::atan2(to.y - from.y, to.x - from.x) * TO_DEGREES;
    if (target < 0) target += 360;
    clockwise = heading < target || heading > target + 180;
    pivot = OnCircle(from, PIVOT_DISTANCE, clockwise ? start_angle : start_angle + 90);
    first = (to - from).XY() == Vec2{1, 1} && start_angle == 0
                ? -45
                : AngleOf(OnCircle(from, RADIUS, heading)) + (clockwise ? 360 : 0);
    last = FinishAngle(to);
  }

  float AngleOf(Vec3 point) const {
    if (point.XY() == pivot.XY()) return 180;
    const float angle = std::asin(std::clamp((point.y - pivot.y) / RADIUS, -1.0f, 1.0f)) * TO_DEGREES;
    if (point.x < pivot.x) return 180 - angle;
    return point.y < pivot.y ? angle + 360 : angle;
  }

  float FinishAngle(Vec3 to) const {
    const Vec2 way = (pivot - to).XY();
    const float distance = way.Length();
    if (distance <= 0 || distance < RADIUS) return QuadrantAngle(to);
    const float s = RADIUS / distance, c = std::sqrt(1 - s * s);
    const Vec2 tangent = clockwise ? Vec2{way.x * c + way.y * s, way.y * c - way.x * s}
                                   : Vec2{way.x * c - way.y * s, way.x * s + way.y * c};
    return AngleOf(to + tangent) + (clockwise ? 0 : 360);
  }

  // QuadrantAngle is for a target inside of the circle, to which no straight way leads from it.
  float QuadrantAngle(Vec3 to) const {
    const bool right = to.x >= pivot.x, above = to.y >= pivot.y;
    if (clockwise) return right ? (above ? 90 : 360) : (above ? 180 : 270);
    return right ? (above ? 360 : 270) : (above ? 90 : 180);
  }

  Vec3 pivot;
  bool clockwise;
  float first, last;  // degrees
};

}  // namespace

void M3RocketFlightTrajectory::InitPath(Vec3 from, Vec3 to, float start_angle) {
  const RocketCircle circle(from, to, start_angle);
  AddPoint(from);
  const float step = circle.first < circle.last ? 1 : -1;
  for (float angle = circle.first; (circle.last - angle) * step > 0; angle += step)
    AddPoint(OnCircle(circle.pivot, RocketCircle::RADIUS, angle));
  AddPoint(to);
}

float M3RocketFlightTrajectory::GetDistanceTravelled(float time_fraction) const {
  return (1 - std::cos(time_fraction * std::numbers::pi_v<float> / 2)) * total_len;
}

Quat M3RocketFlightTrajectory::GetRotation(const SceneObject& moved, Vec3 new_pos, float) const {
  return TurnTowards(moved, new_pos, 45);
}

void M3FeatherFlightTrajectory::InitPath(Vec3 from, Vec3 to, float) {
  const Vec3 top = to + Vec3{0, 1, 0};
  AddPoint(from);
  AddSpiral(from, top);
  spiral_len = PathLength();
  spiral_rel_duration = 0.55f;

  const float side = from.x >= top.x ? 1 : -1;
  const Vec3 right{top.x + 0.2f * side, top.y - 0.4f, 0};
  AddSway(right, 15 * side);
  AddSway({top.x - 0.1f * side, right.y - 0.3f, 0}, -5 * side);
  AddSway(to, 0);
}

// Closes in on the top while turning to point upwards.
void M3FeatherFlightTrajectory::AddSpiral(Vec3 from, Vec3 top) {
  const Vec3 arm = from - top;
  const float radius = arm.Length();
  const Vec3 axis = Cross({1, 0, 0}, arm);
  const float angle = radius == 0 ? 0 : std::acos(std::clamp(arm.x / radius, -1.0f, 1.0f)) * TO_DEGREES;
  const Quat start = Quat::AngleAxis(angle, axis == Vec3{} ? Z_AXIS : axis);
  const Quat upwards = Quat::AngleAxis(90, Z_AXIS);
  for (float before = 0; before <= 1;) {
    before += 0.02f;
    const float eased = 1 - std::pow(before - 1, 4.0f);
    AddPoint(top + Quat::Slerp(start, upwards, eased) * Vec3{radius * (1 - Clamp01(eased)), 0, 0});
  }
}

void M3FeatherFlightTrajectory::AddSway(Vec3 to, float angle) {
  const Vec3 from = path.back().coord;
  const Segment start =
      descent_segments.empty() ? Segment{0, spiral_rel_duration, 0, spiral_len, 0, 0} : descent_segments.back();
  for (float before = 0; before <= 1;) {
    before += 0.05f;
    AddPoint({Lerp(from.x, to.x, before * before), Lerp(from.y, to.y, before), 0});
  }
  descent_segments.push_back(
      {start.time_end, start.time_end + 0.15f, start.dist_end, PathLength(), start.angle_end, angle});
}

void M3FeatherFlightTrajectory::Release() {
  M3ChipFlightTrajectory::Release();
  descent_segments.clear();
}

float M3FeatherFlightTrajectory::Segment::At(float time_fraction) const {
  return Clamp01((time_fraction - time_start) / (time_end - time_start));
}

const M3FeatherFlightTrajectory::Segment& M3FeatherFlightTrajectory::SegmentAt(float time_fraction) const {
  const auto last = std::find_if(descent_segments.rbegin(), descent_segments.rend(),
                                 [&](const Segment& segment) { return segment.time_start <= time_fraction; });
  return last == descent_segments.rend() ? descent_segments.front() : *last;
}

float M3FeatherFlightTrajectory::GetDistanceTravelled(float time_fraction) const {
  if (time_fraction <= spiral_rel_duration) return spiral_len * time_fraction / spiral_rel_duration;
  const Segment& segment = SegmentAt(time_fraction);
  return Lerp(segment.dist_start, segment.dist_end, segment.At(time_fraction));
}

Quat M3FeatherFlightTrajectory::GetRotation(const SceneObject& moved, Vec3 new_pos, float time_fraction) const {
  if (time_fraction <= spiral_rel_duration) return TurnTowards(moved, new_pos, 180);
  const Segment& segment = SegmentAt(time_fraction);
  return Quat::AngleAxis(Lerp(segment.angle_start, segment.angle_end, segment.At(time_fraction)), Z_AXIS);
}

}  // namespace game

/*
 * Moves the train between steps along Bezier curves and tilts it with the rails. MoveMarker has
 * PlanRide cut the way into pieces with their times, then asks GetBezierPathByTime in each frame
 * for the piece and the share of it, and sets position and tilt from these. Curve i leads from
 * progress i to i + 1. A ride back runs over the same curves reversed, so shares count in the
 * direction of travel. Init must have supplied marker and curves before the rest is called.
 */
#include "minievents/serial/serial_train.h"

#include <algorithm>
#include <cmath>

#include "common/object_tree.h"
#include "engine/base/easing.h"
#include "engine/drawing/particle_system.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "ui/place.h"

namespace game {
namespace {

constexpr float LOOK_AHEAD = 0.02f;  // along a curve, to see where the rails lead
constexpr float TILT_STEP = 0.2f;    // degrees in a frame
constexpr float SMOKE = 200, LONG_RIDE_SMOKE = 100, SMOKE_AT_REST = 1;

Vec3 BezierPoint(const VisualPath& path, float t, bool reversed) {
  const auto& curve = path.path.curves.front();
  if (reversed) t = 1 - t;
  const float u = 1 - t;
  return curve.p0 * (u * u * u) + curve.p1 * (3 * u * u * t) + curve.p2 * (3 * u * t * t) + curve.p3 * (t * t * t);
}

float Eased(float time, float duration) {
  return Ease(Easing::QuadraticEaseInOut, Clamp01(time / duration));
}

}  // namespace

void SerialTrain::Init(Component&, SceneObject& object, std::vector<VisualPath*> rails) {
  marker = &object;
  for (VisualPath* rail : rails) curves.push_back(rail);
}

// Null beyond either end is part of the contract: callers ask for neighbours without checking the
// range first.
VisualPath* SerialTrain::Curve(std::int32_t index) const {
  return index >= 0 && index < std::ssize(curves) ? curves[std::size_t(index)].Get() : nullptr;
}

void SerialTrain::PlaceAt(const SceneObject& step, std::int32_t progress) {
  marker->transform.SetPosition(step.transform.Position());
  // At the end of the rails no curve leads on, and the tilt stays as it was.
  if (VisualPath* curve = Curve(progress))
    RotateMarker({curve, Curve(progress - 1), Curve(progress + 1), 0, 0}, 0, false, false);
}

void SerialTrain::Play(const char* state) {
  marker["train"].As<Animator>().Play(state);
}

// Forward it goes one step at a time, and back as far as it has to, with a share of the time by each curve's width.
std::vector<SerialTrain::VisualPathInfo> SerialTrain::PlanRide(std::int32_t from, std::int32_t to,
                                                               float duration) const {
  std::vector<VisualPathInfo> ride;
  if (from < to && Curve(from)) ride.push_back({Curve(from), Curve(from - 1), Curve(to), 0, duration});
  from = std::min(from, std::int32_t(curves.size()));  // steps that there are no rails for stand at their end
  if (from <= to) return ride;
  const auto left = [this](std::int32_t i) { return Curve(i)->path.curves.front().p0.x; };
  const auto right = [this](std::int32_t i) { return Curve(i)->path.curves.front().p3.x; };
  // Curves are compared by x, so they must lie in one common space, and to must not be negative.
  // If curve 0 spans 0 to 100 and curve 1 spans 100 to 400, a ride from 2 to 0 in 2 seconds gives
  // curve 1 the time from 0 to 1.5 and curve 0 the rest.
  const float start = right(from - 1), end = left(to);
  const auto share = [=](float x) { return start == end ? 0 : Clamp01((x - start) / (end - start)); };
  for (std::int32_t i = from - 1; i >= to; --i)
    ride.push_back({Curve(i), Curve(i + 1), Curve(i - 1), duration * share(right(i)), duration * share(left(i))});
  return ride;
}

const SerialTrain::VisualPathInfo& SerialTrain::GetBezierPathByTime(const std::vector<VisualPathInfo>& ride, float time,
                                                                    float duration, float& share) {
  // Time and piece borders go through the same easing, so the ride speeds up and slows down once
  // as a whole and not at each joint. The ride must not be empty; its last piece serves if
  // rounding lets no other match.
  const float now = Eased(time, duration);
  const VisualPathInfo* piece = &ride.back();
  for (const VisualPathInfo& one : ride)
    if (Eased(one.s_time, duration) <= now && now <= Eased(one.f_time, duration)) {
      piece = &one;
      break;
    }
  const float start = Eased(piece->s_time, duration), end = Eased(piece->f_time, duration);
  share = start == end ? 0 : Clamp01((now - start) / (end - start));
  return *piece;
}

Task<void> SerialTrain::MoveMarker(std::int32_t from, std::int32_t to, float duration) {
  const std::vector<VisualPathInfo> ride = PlanRide(from, to, duration);
  if (ride.empty()) co_return;
  const bool is_regress = to < from;
  SetSmoke((ride.size() < 2 ? SMOKE : LONG_RIDE_SMOKE) * (is_regress ? 1 : -1));
  for (float elapsed = 0; elapsed < duration; co_await NextFrame{}) {
    // Time is added before it is used, so the last round reaches or passes the duration and, once
    // clamped, ends exactly on the step.
    elapsed += Scenes::Get().clock.delta;
    float share = 0;
    const VisualPathInfo& piece = GetBezierPathByTime(ride, elapsed, duration, share);
    const Vec3 point = BezierPoint(*piece.curve, share, is_regress);
    marker->transform.SetPosition(piece.curve->Owner().Parent()->transform.PointToWorld(point));
    RotateMarker(piece, share, is_regress, true);
  }
  SetSmoke(SMOKE_AT_REST);
}

void SerialTrain::RotateMarker(const VisualPathInfo& piece, float t, bool is_regress, bool smooth) const {
  const auto at = [is_regress](const Ref<VisualPath>& path, float share) {
    return BezierPoint(*path, share, is_regress);
  };
  Vec3 behind = at(piece.curve, t), ahead = behind;
  // Near a joint the look goes into the neighbouring curve: at 0.01 it takes 0.99 of the previous
  // one. Without a neighbour the curve's own formula is carried on a little past its end.
  if (t < LOOK_AHEAD)
    behind = piece.previous_curve ? at(piece.previous_curve, t + 1 - LOOK_AHEAD) : at(piece.curve, t - LOOK_AHEAD);
  else if (t < 1 - LOOK_AHEAD || !piece.next_curve)
    ahead = at(piece.curve, t + LOOK_AHEAD);
  else
    ahead = at(piece.next_curve, t + LOOK_AHEAD - 1);
  const float length = std::hypot(ahead.x - behind.x, ahead.y - behind.y);
  if (length == 0) return;
  // On the way back the train still faces forward, so the sign is turned: going down from (10, 5)
  // to (0, 0) gives the same tilt as climbing up.
  const float tilt = std::asin((ahead.y - behind.y) / length) * (is_regress ? -1 : 1) * 180 / std::numbers::pi_v<float>;
  // An angle of 350 is read as -10, so that the train turns the short way.
  const float now = std::remainder(marker->transform.LocalEuler().z, 360.f);
  marker->transform.SetLocalEuler({0, 0, smooth ? now + std::clamp(tilt - now, -TILT_STEP, TILT_STEP) : tilt});
}

void SerialTrain::SetSmoke(float force) const {
  if (const Place smoke = marker.Find("train/toto_smoke_vfx")) smoke.As<ParticleSystem>().gravity.x = force;
}

}  // namespace game

/*
 * Evaluates keyed curves as cubic Béziers and glides values to a target. The constructor and Add
 * keep the keys sorted by time, which the binary search in At needs. At finds the keys on both
 * sides, turns the share of time into the Bézier's parameter, and blends the values with control
 * points made from slopes and weights.
 */
#include "engine/base/curve.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

bool ByTime(const CurveKey& a, const CurveKey& b) {
  return a.time < b.time;
}

// ShareOfLine tells how far the line from one key to the next is after this share of the time between them.
float ShareOfLine(float share_of_time, float weight_out, float weight_in) {
  // With both weights at a third, time runs evenly along the Bézier and its parameter is the share
  // itself; other weights need the search below.
  if (weight_out == CurveKey::USUAL_WEIGHT && weight_in == CurveKey::USUAL_WEIGHT) return share_of_time;
  float from = 0, to = 1;
  // Twenty halvings bring the parameter to within about a millionth.
  for (int halving = 0; halving < 20; ++halving) {
    const float middle = (from + to) / 2;
    (CubicBezierOf(0.0f, weight_out, 1 - weight_in, 1.0f, middle) < share_of_time ? from : to) = middle;
  }
  return (from + to) / 2;
}

}  // namespace

Curve::Curve(std::vector<CurveKey> keys) : keys_(std::move(keys)) {
  std::stable_sort(keys_.begin(), keys_.end(), ByTime);
}

Curve Curve::Linear(float time0, float value0, float time1, float value1) {
  const float slope = time1 != time0 ? (value1 - value0) / (time1 - time0) : 0;
  return Curve({{time0, value0, slope, slope}, {time1, value1, slope, slope}});
}

Curve Curve::EaseInOut(float time0, float value0, float time1, float value1) {
  // The slopes stay 0, so the curve is level at both ends.
  return Curve({{time0, value0}, {time1, value1}});
}

void Curve::Add(CurveKey key) {
  keys_.insert(std::upper_bound(keys_.begin(), keys_.end(), key, ByTime), key);
}

float Curve::At(float time) const {
  if (keys_.empty()) return 0;
  // A key exactly at this time counts as passed, so a.time <= time < b.time and the length below
  // is never 0.
  const auto next = std::upper_bound(keys_.begin(), keys_.end(), CurveKey{time}, ByTime);
  if (next == keys_.begin()) return keys_.front().value;
  if (next == keys_.end()) return keys_.back().value;
  const CurveKey &a = *(next - 1), &b = *next;
  // An infinite slope holds the earlier value until the next key is reached.
  if (!std::isfinite(a.slope_out) || !std::isfinite(b.slope_in)) return a.value;
  const float length = b.time - a.time;
  const float share = ShareOfLine((time - a.time) / length, a.weight_out, b.weight_in);
  return CubicBezierOf(a.value, a.value + a.slope_out * length * a.weight_out,
                       b.value - b.slope_in * length * b.weight_in, b.value, share);
}

float SmoothDamp(float current, float target, float& velocity, float smooth_time, float delta) {
  const float omega = 2 / std::max(smooth_time, 0.0001f);
  const float x = omega * delta;
  // Approximates e^-x without calling exp.
  const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
  const float distance = current - target;
  const float step = (velocity + omega * distance) * delta;
  velocity = (velocity - omega * step) * decay;
  const float result = target + (distance + step) * decay;
  // From 0 towards 10, a result of 9 is returned as it is, while 11 gives 10 and a velocity of 0.
  if ((distance < 0) != (result > target)) return result;
  velocity = 0;  // it would pass the target
  return target;
}

Vec3 SmoothDamp(Vec3 current, Vec3 target, Vec3& velocity, float smooth_time, float delta) {
  return {SmoothDamp(current.x, target.x, velocity.x, smooth_time, delta),
          SmoothDamp(current.y, target.y, velocity.y, smooth_time, delta),
          SmoothDamp(current.z, target.z, velocity.z, smooth_time, delta)};
}

}  // namespace engine

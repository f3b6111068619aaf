#include "engine/base/curve.h"

#include <algorithm>

namespace engine {
namespace {

bool ByTime(const CurveKey& a, const CurveKey& b) {
  return a.time < b.time;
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
  return Curve({{time0, value0}, {time1, value1}});
}

void Curve::Add(CurveKey key) {
  keys_.insert(std::upper_bound(keys_.begin(), keys_.end(), key, ByTime), key);
}

float Curve::At(float time) const {
  if (keys_.empty()) return 0;
  const auto next = std::upper_bound(keys_.begin(), keys_.end(), CurveKey{time}, ByTime);
  if (next == keys_.begin()) return keys_.front().value;
  if (next == keys_.end()) return keys_.back().value;
  const CurveKey &a = *(next - 1), &b = *next;
  const float length = b.time - a.time;
  const float t = (time - a.time) / length, t2 = t * t, t3 = t2 * t;
  return a.value * (2 * t3 - 3 * t2 + 1) + a.slope_out * length * (t3 - 2 * t2 + t) + b.value * (3 * t2 - 2 * t3) +
         b.slope_in * length * (t3 - t2);
}

float SmoothDamp(float current, float target, float& velocity, float smooth_time, float delta) {
  const float omega = 2 / std::max(smooth_time, 0.0001f);
  const float x = omega * delta;
  const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
  const float distance = current - target;
  const float step = (velocity + omega * distance) * delta;
  velocity = (velocity - omega * step) * decay;
  const float result = target + (distance + step) * decay;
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

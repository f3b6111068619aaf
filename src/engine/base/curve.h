// Curve is a line through keys, smooth by their slopes; before the first and behind the last key it is flat.
#pragma once

#include <vector>

#include "engine/base/math.h"

namespace engine {

struct CurveKey {
  static constexpr float USUAL_WEIGHT = 1.0f / 3;

  float time = 0, value = 0;
  float slope_in = 0, slope_out = 0;  // value per time, before and behind the key; infinite: the value jumps
  // The weights say how far the slopes reach, as shares of the way to the next key.
  float weight_in = USUAL_WEIGHT, weight_out = USUAL_WEIGHT;
};

class Curve {
 public:
  Curve() = default;
  explicit Curve(std::vector<CurveKey> keys);
  static Curve Linear(float time0 = 0, float value0 = 0, float time1 = 1, float value1 = 1);
  static Curve EaseInOut(float time0 = 0, float value0 = 0, float time1 = 1, float value1 = 1);

  float At(float time) const;  // 0 without keys
  const std::vector<CurveKey>& Keys() const { return keys_; }
  void Add(CurveKey key);

 private:
  std::vector<CurveKey> keys_;  // by time
};

template <class Value>
constexpr Value CubicBezierOf(Value p0, Value p1, Value p2, Value p3, float t) {
  const float s = 1 - t;
  return p0 * (s * s * s) + p1 * (3 * s * s * t) + p2 * (3 * s * t * t) + p3 * (t * t * t);
}
constexpr Vec3 CubicBezier(Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3, float t) {
  return CubicBezierOf(p0, p1, p2, p3, t);
}

// SmoothDamp glides to a target that may move, without overshooting, and is about there after `smooth_time`. The caller
// keeps the velocity.
float SmoothDamp(float current, float target, float& velocity, float smooth_time, float delta);
Vec3 SmoothDamp(Vec3 current, Vec3 target, Vec3& velocity, float smooth_time, float delta);

}  // namespace engine

#include "world/cutscenes/model/animation_curve_extension.h"

#include "records/shared/shared.h"

namespace game::AnimationCurveExtension {

Curve ToAnimationCurve(std::span<const ConfAnimationCurveKey> keys, Curve fallback) {
  if (keys.empty()) return fallback;
  Curve curve;
  for (const ConfAnimationCurveKey& key : keys) curve.Add({key.time, key.value, key.in_tangent, key.out_tangent});
  return curve;
}

float Evaluate01(const Curve& curve, float t) {
  const CurveKey& first = curve.Keys().at(0);
  const CurveKey& last = curve.Keys().back();
  if (last.value == first.value) return Clamp01(t);
  const float value = curve.At(Clamp01(t) * (last.time - first.time));
  return (value - first.value) / (last.value - first.value);
}

}  // namespace game::AnimationCurveExtension

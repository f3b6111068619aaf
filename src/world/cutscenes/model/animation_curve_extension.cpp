/*
 * Builds curves from configured keys, and reads a curve as progress between its first and last
 * values.
 */
#include "world/cutscenes/model/animation_curve_extension.h"

#include "records/shared/shared.h"

namespace game::AnimationCurveExtension {
namespace {

// WeightedMode tells which of a key's two weights count; the others are the usual ones.
enum WeightedMode { WEIGHTED_IN = 1, WEIGHTED_OUT = 2 };

CurveKey ToCurveKey(const ConfAnimationCurveKey& conf) {
  CurveKey key{conf.time, conf.value, conf.in_tangent, conf.out_tangent};
  // The mode is a set of bits: 3 takes both weights, 0 leaves both at CurveKey's defaults.
  if (conf.weighted_mode & WEIGHTED_IN) key.weight_in = conf.in_weight;
  if (conf.weighted_mode & WEIGHTED_OUT) key.weight_out = conf.out_weight;
  return key;
}

}  // namespace

Curve ToAnimationCurve(std::span<const ConfAnimationCurveKey> keys, Curve fallback) {
  if (keys.empty()) return fallback;
  Curve curve;
  for (const ConfAnimationCurveKey& key : keys) curve.Add(ToCurveKey(key));
  return curve;
}

float Evaluate01(const Curve& curve, float t) {
  const CurveKey& first = curve.Keys().at(0);
  const CurveKey& last = curve.Keys().back();
  // Equal end values would mean a division by zero, so time itself serves as progress.
  if (last.value == first.value) return Clamp01(t);
  const float value = curve.At(Clamp01(t) * (last.time - first.time));
  // From 2 to 6, a value of 5 gives 0.75. Overshoot is kept: 7 gives 1.25.
  return (value - first.value) / (last.value - first.value);
}

}  // namespace game::AnimationCurveExtension

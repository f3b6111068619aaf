// Curves as the configuration gives them, and as cutscenes read them.
#pragma once

#include <span>

#include "engine/base/curve.h"
#include "engine/base/engine_ns.h"

namespace game {

struct ConfAnimationCurveKey;

namespace AnimationCurveExtension {

// The fallback stands in for an empty list.
Curve ToAnimationCurve(std::span<const ConfAnimationCurveKey> keys, Curve fallback = Curve::Linear(0, 0, 1, 0));
// Evaluate01 takes a share of the curve's time, and returns the share of the way from the first key's value to the last
// one's.
float Evaluate01(const Curve& curve, float t);

}  // namespace AnimationCurveExtension
}  // namespace game

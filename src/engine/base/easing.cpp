/*
 * Computes easing curves and finds them by name. Ease picks a formula by enum value; several
 * curves are derived from an ease-in function, which Out mirrors and InOut plays forward and then
 * mirrored, each at half size. This joins up because the ease-in functions run from 0 at 0 to 1 at
 * 1. ReadEasing turns a name into the value that Ease takes. No state is kept, and x isn't clamped
 * here.
 */
#include "engine/base/easing.h"

#include <cmath>
#include <numbers>
#include <utility>

namespace engine {
namespace {

constexpr float PI = std::numbers::pi_v<float>;
constexpr float BACK = 1.70158f;

// Four parabolas of the same steepness, each moved to its own centre and lifted to its low point.
// For x = 0.5 the second applies: x becomes about -0.045, and the result is 0.0156 + 0.75 =
// 0.7656. This is the ease-out form, so BounceIn has to mirror it.
float Bounce(float x) {
  if (x < 1 / 2.75f) return 7.5625f * x * x;
  if (x < 2 / 2.75f) return x -= 1.5f / 2.75f, 7.5625f * x * x + 0.75f;
  if (x < 2.5f / 2.75f) return x -= 2.25f / 2.75f, 7.5625f * x * x + 0.9375f;
  return x -= 2.625f / 2.75f, 7.5625f * x * x + 0.984375f;
}

float ElasticInOut(float x) {
  // The ends are returned as they are, since the damped wave only comes close to 0 and 1 there.
  if (x == 0 || x == 1) return x;
  constexpr float period = 0.45f;
  const float v = 2 * x - 1;
  const float wave = std::sin((v - period / 4) * 2 * PI / period);
  // The swing grows up to the middle and then dies away around 1. At v = 0 the wave is -1, so both
  // branches meet at 0.5.
  return v < 0 ? -0.5f * std::exp2(10 * v) * wave : 0.5f * std::exp2(-10 * v) * wave + 1;
}

// `Out` is a curve in the other direction; InOut is both, one after the other.
template <class Curve>
float Out(Curve in, float x) {
  return 1 - in(1 - x);
}
template <class Curve>
float InOut(Curve in, float x) {
  // With CubicIn, x = 0.75 gives 1 - 0.5^3 / 2 = 0.9375.
  return x < 0.5f ? in(2 * x) / 2 : 1 - in(2 - 2 * x) / 2;
}

float ExpoIn(float x) {
  // Without the exception for 0 the curve would start at 2^-10, about 0.001.
  return x == 0 ? 0 : std::exp2(10 * (x - 1));
}
float CubicIn(float x) {
  return x * x * x;
}
float QuarticIn(float x) {
  return x * x * x * x;
}
float CircIn(float x) {
  // x must not exceed 1: the root of a negative number is not-a-number.
  return 1 - std::sqrt(1 - x * x);
}
float BackIn(float x) {
  // Negative until x reaches BACK / (BACK + 1), about 0.63; at 0.5 it is about -0.088.
  return x * x * ((BACK + 1) * x - BACK);
}
float SineIn(float x) {
  return 1 - std::cos(x * PI / 2);
}
float ElasticIn(float x) {
  return x == 0 || x == 1 ? x : -std::exp2(10 * (x - 1)) * std::sin((x - 1 - 0.075f) * 2 * PI / 0.3f);
}
float BounceIn(float x) {
  return 1 - Bounce(1 - x);
}

}  // namespace

float Ease(Easing easing, float x) {
  switch (easing) {
    case Easing::Linear: return x;
    case Easing::ExpoEaseIn: return ExpoIn(x);
    // The formula alone would end at about 0.999, so 1 is returned outright.
    case Easing::ExpoEaseOut: return x == 1 ? 1 : 1 - std::exp2(-10 * x);
    case Easing::QuadraticEaseIn: return x * x;
    case Easing::QuadraticEaseOut: return -x * (x - 2);
    case Easing::QuadraticEaseInOut: return x < 0.5f ? 2 * x * x : -0.5f * ((2 * x - 1) * (2 * x - 3) - 1);
    case Easing::ElasticEaseInOut: return ElasticInOut(x);
    case Easing::CircEaseIn: return CircIn(x);
    case Easing::BackEaseIn: return BackIn(x);
    case Easing::BackEaseOut: return (x - 1) * (x - 1) * ((BACK + 1) * (x - 1) + BACK) + 1;
    case Easing::QuarticEaseOut: return Out(QuarticIn, x);
    case Easing::QuarticEaseIn: return QuarticIn(x);
    case Easing::SinusoidalEaseIn: return SineIn(x);
    case Easing::SinusoidalEaseOut: return std::sin(x * PI / 2);
    case Easing::CubicEaseIn: return CubicIn(x);
    case Easing::CubicEaseOut: return Out(CubicIn, x);
    case Easing::ExpoEaseInOut: return InOut(ExpoIn, x);
    case Easing::CubicEaseInOut: return InOut(CubicIn, x);
    case Easing::QuarticEaseInOut: return InOut(QuarticIn, x);
    case Easing::SinusoidalEaseInOut: return InOut(SineIn, x);
    case Easing::CircEaseOut: return Out(CircIn, x);
    case Easing::CircEaseInOut: return InOut(CircIn, x);
    case Easing::BackEaseInOut: return InOut(BackIn, x);
    case Easing::ElasticEaseIn: return ElasticIn(x);
    case Easing::ElasticEaseOut: return Out(ElasticIn, x);
    case Easing::BounceEaseIn: return BounceIn(x);
    case Easing::BounceEaseOut: return Bounce(x);
    case Easing::BounceEaseInOut: return InOut(BounceIn, x);
    case Easing::Step: return x < 1 ? 0 : 1;
  }
  // Reached only by a value that is none of the enumerators; it is treated as linear.
  return x;
}

bool ReadEasing(std::string_view name, Easing& easing) {
  static constexpr std::pair<std::string_view, Easing> names[] = {
      {"linear", Easing::Linear},
      {"step", Easing::Step},
      {"sine_in", Easing::SinusoidalEaseIn},
      {"sine_out", Easing::SinusoidalEaseOut},
      {"sine_in_out", Easing::SinusoidalEaseInOut},
      {"quad_in", Easing::QuadraticEaseIn},
      {"quad_out", Easing::QuadraticEaseOut},
      {"quad_in_out", Easing::QuadraticEaseInOut},
      {"cubic_in", Easing::CubicEaseIn},
      {"cubic_out", Easing::CubicEaseOut},
      {"cubic_in_out", Easing::CubicEaseInOut},
      {"quart_in", Easing::QuarticEaseIn},
      {"quart_out", Easing::QuarticEaseOut},
      {"quart_in_out", Easing::QuarticEaseInOut},
      {"expo_in", Easing::ExpoEaseIn},
      {"expo_out", Easing::ExpoEaseOut},
      {"expo_in_out", Easing::ExpoEaseInOut},
      {"circ_in", Easing::CircEaseIn},
      {"circ_out", Easing::CircEaseOut},
      {"circ_in_out", Easing::CircEaseInOut},
      {"back_in", Easing::BackEaseIn},
      {"back_out", Easing::BackEaseOut},
      {"back_in_out", Easing::BackEaseInOut},
      {"elastic_in", Easing::ElasticEaseIn},
      {"elastic_out", Easing::ElasticEaseOut},
      {"elastic_in_out", Easing::ElasticEaseInOut},
      {"bounce_in", Easing::BounceEaseIn},
      {"bounce_out", Easing::BounceEaseOut},
      {"bounce_in_out", Easing::BounceEaseInOut},
  };
  // The match is exact, including case. For an unknown name easing keeps its previous value.
  for (const auto& [known, value] : names)
    if (known == name) return easing = value, true;
  return false;
}

}  // namespace engine

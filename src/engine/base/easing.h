// Easing curves map the share of time that has passed, 0 to 1, to progress. The back and elastic ones
// overshoot.
#pragma once

#include <string_view>

namespace engine {

enum class Easing {
  // These numbers appear in the game's data; there is no 1.
  Linear = 0,
  ExpoEaseIn = 2,
  ExpoEaseOut = 3,
  QuadraticEaseIn = 4,
  QuadraticEaseOut = 5,
  QuadraticEaseInOut = 6,
  ElasticEaseInOut = 7,
  CircEaseIn = 8,
  BackEaseIn = 9,
  BackEaseOut = 10,
  QuarticEaseOut = 11,
  QuarticEaseIn = 12,
  SinusoidalEaseIn = 13,
  SinusoidalEaseOut = 14,
  CubicEaseIn = 15,
  CubicEaseOut = 16,
  // Numbers from here on don't appear in the game's data.
  ExpoEaseInOut = 100,
  CubicEaseInOut,
  QuarticEaseInOut,
  SinusoidalEaseInOut,
  CircEaseOut,
  CircEaseInOut,
  BackEaseInOut,
  ElasticEaseIn,
  ElasticEaseOut,
  BounceEaseIn,
  BounceEaseOut,
  BounceEaseInOut,
  Step,  // stays at 0 until the end
};

// EasingOf takes a number in the game's data: the curve is linear if the number stands for none.
constexpr Easing EasingOf(int number) {
  return number >= 2 && number <= 16 ? static_cast<Easing>(number) : Easing::Linear;
}

float Ease(Easing easing, float share);
// This form of Ease goes by time; a duration of 0 has passed.
inline float Ease(Easing easing, float elapsed, float duration) {
  return Ease(easing, duration > 0 ? elapsed / duration : 1);
}

// ReadEasing knows the curves as animations write them: "linear", "cubic_out", "back_in_out", "step". It answers false
// for other names.
bool ReadEasing(std::string_view name, Easing& easing);

}  // namespace engine

/*
 * Evaluates Bezier curves, turns vectors to and from an object's axes, and writes Roman numerals.
 * The length and the wrapped time both go through CalculateCubicBezierPoint. Nothing here keeps
 * state.
 */
#include "core/math_utils.h"

#include <cmath>

#include "engine/base/curve.h"
#include "engine/base/engine_ns.h"

namespace game {

Vec3 MathUtils::CalculateCubicBezierPoint(float t, Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3) {
  return CubicBezier(p0, p1, p2, p3, t);
}

// Adds up straight pieces between points at equal steps of t, so a bent curve comes out a little
// short: (0,0), (0,1), (1,1), (1,0) gives about 1.80 with 2 pieces, while the true length is 2.
float MathUtils::CalculateCubicBezierLength(Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3, std::int32_t pointCount) {
  if (pointCount < 2) return 0;
  float sum = 0;
  Vec3 previous = p0;
  for (std::int32_t i = 1; i <= pointCount; ++i) {
    const Vec3 current = CalculateCubicBezierPoint(float(i) / float(pointCount), p0, p1, p2, p3);
    sum += (current - previous).Length();
    previous = current;
  }
  return sum;
}

float MathUtils::CalculateQuinticBezierPoint(float t, float p0, float p1, float p2, float p3, float p4, float p5) {
  const auto power = [](float base, int n) { return float(std::pow(double(base), n)); };
  const float u = 1 - t;
  return power(u, 5) * p0 + 5 * power(u, 4) * t * p1 + 10 * power(u, 3) * power(t, 2) * p2 +
         10 * power(u, 2) * power(t, 3) * p3 + 5 * u * power(t, 4) * p4 + power(t, 5) * p5;
}

// Only the x of the points matters: with 0, 0, 1, 1 a time of 0.25 becomes about 0.156.
float MathUtils::CalculateBezierWrappedTime(float time, Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3) {
  return CalculateCubicBezierPoint(time, p0, p1, p2, p3).x;
}

// Each dot product is the part of the vector along one turned axis; the part along the third axis
// is lost.
Vec2 MathUtils::WorldToTfmAxes2D(Vec3 abs, Quat rotation) {
  return {Dot(abs, rotation * Vec3{1, 0, 0}), Dot(abs, rotation * Vec3{0, 1, 0})};
}
Vec2 MathUtils::WorldToTfmAxes2D(Vec3 abs, const Transform& tfm) {
  return WorldToTfmAxes2D(abs, tfm.Rotation());
}
Vec3 MathUtils::TfmAxes2DToWorld(Vec2 rel, const Transform& tfm) {
  return tfm.Right() * rel.x + tfm.Up() * rel.y;
}

std::string NumberUtil::ToRoman(std::int32_t number) {
  constexpr std::pair<std::int32_t, const char*> arabic_2_roman_map[] = {
      {1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"}, {90, "XC"}, {50, "L"},
      {40, "XL"},  {10, "X"},   {9, "IX"},  {5, "V"},    {4, "IV"},  {1, "I"}};
  std::string roman;
  // Pairs such as CM stand in the falling order, so taking the largest that fits is enough: 1994
  // gives M, CM, XC, IV. From 4000 on, M just repeats.
  for (const auto& [value, letters] : arabic_2_roman_map)
    for (; number >= value; number -= value) roman += letters;
  return roman;
}

}  // namespace game

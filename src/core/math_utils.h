// Curves, axes and Roman numerals.
#pragma once

#include <cstdint>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/base/math.h"
#include "engine/scene/transform.h"

namespace game {

namespace MathUtils {

Vec3 CalculateCubicBezierPoint(float t, Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3);
// CalculateCubicBezierLength measures along so many straight pieces; 0 for fewer than two.
float CalculateCubicBezierLength(Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3, std::int32_t pointCount);
float CalculateQuinticBezierPoint(float t, float p0, float p1, float p2, float p3, float p4, float p5);
float CalculateBezierWrappedTime(float time, Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3);

// These functions convert between the world and the plane of an object's right and up axes.
Vec2 WorldToTfmAxes2D(Vec3 abs, const Transform& tfm);
Vec2 WorldToTfmAxes2D(Vec3 abs, Quat rotation);
Vec3 TfmAxes2DToWorld(Vec2 rel, const Transform& tfm);

}  // namespace MathUtils

namespace NumberUtil {

std::string ToRoman(std::int32_t number);  // empty for 0 and below

}  // namespace NumberUtil

}  // namespace game

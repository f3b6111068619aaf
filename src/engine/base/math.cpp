/*
 * Does the longer calculations for vectors, rotations and placements. Rotations are made from
 * Euler angles, from an axis and an angle, or from a viewing direction, which LookRotation turns
 * into three axes for FromAxes. Affine::Place builds columns from position, rotation and scale,
 * and Inverse undoes them. Short vectors, a zero viewing direction and flattened placements have
 * fallbacks in place of a division by zero.
 */
#include "engine/base/math.h"

#include <limits>

namespace engine {
namespace {

constexpr double DEGREES = 180.0 / 3.14159265358979323846;

// Positive brings read-back angles into 0 to 360; the sum can round up to 360 itself.
float Positive(double degrees) {
  // -1e-9 becomes 359.999999999, which is 360 as a float and so ends as 0.
  const auto angle = static_cast<float>(degrees < 0 ? degrees + 360 : degrees);
  return angle >= 360 ? 0 : angle;
}

// The axes must have unit length and stand at right angles. Each branch takes its root for a
// component that is large, so that the divisor s doesn't come near zero. A half turn about y has
// x.x = -1, y.y = 1 and z.z = -1: the trace is -1, the third branch gets s = 4, and y is 1.
Quat FromAxes(Vec3 x, Vec3 y, Vec3 z) {
  const float trace = x.x + y.y + z.z;
  if (trace > 0) {
    const float s = std::sqrt(trace + 1) * 2;
    return {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
  }
  if (x.x > y.y && x.x > z.z) {
    const float s = std::sqrt(1 + x.x - y.y - z.z) * 2;
    return {s / 4, (y.x + x.y) / s, (z.x + x.z) / s, (y.z - z.y) / s};
  }
  if (y.y > z.z) {
    const float s = std::sqrt(1 + y.y - x.x - z.z) * 2;
    return {(y.x + x.y) / s, s / 4, (z.y + y.z) / s, (z.x - x.z) / s};
  }
  const float s = std::sqrt(1 + z.z - x.x - y.y) * 2;
  return {(z.x + x.z) / s, (z.y + y.z) / s, s / 4, (x.y - y.x) / s};
}

}  // namespace

Vec2 Vec2::Normalized() const {
  const float length = Length();
  return length > 0.00001f ? *this / length : Vec2{};
}

Vec3 Vec3::Normalized() const {
  const float length = Length();
  return length > 0.00001f ? *this / length : Vec3{};
}

bool Approximately(float a, float b) {
  const float largest = std::max(std::abs(a), std::abs(b));
  // The tolerance is a millionth of the larger value: 1000000 and 1000000.5 count as equal. Near
  // zero hardly any is left, so 0 and 1e-30 differ.
  return std::abs(b - a) < std::max(0.000001f * largest, 8 * std::numeric_limits<float>::denorm_min());
}

Quat Quat::operator*(Quat o) const {
  return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y + y * o.w + z * o.x - x * o.z,
          w * o.z + z * o.w + x * o.y - y * o.x, w * o.w - x * o.x - y * o.y - z * o.z};
}

Vec3 Quat::operator*(Vec3 v) const {
  const Vec3 axis{x, y, z};
  // Two cross products replace the product q * v * inverse; this holds only for a quaternion of
  // unit length.
  const Vec3 twice = Cross(axis, v) * 2;
  return v + twice * w + Cross(axis, twice);
}

Vec3 Quat::Euler() const {
  const double qx = x, qy = y, qz = z, qw = w;
  const double sin_x = 2 * (qw * qx - qy * qz);
  // This also catches a sine that rounding has pushed past 1, for which asin would give
  // not-a-number. The whole turn is credited to y: angles of {90, 30, 10} read back as about {90,
  // 20, 0}.
  if (std::abs(sin_x) > 0.9999995) {  // looking straight up or down: y and z turn about the same axis
    // The turn can lie anywhere from -360 to 360; the remainder brings it within 180 either way,
    // as Positive adds 360 only once.
    const double turn = 2 * std::atan2(qy, qw);
    return {Positive(std::copysign(90.0, sin_x)), Positive(std::remainder(turn * DEGREES, 360.0)), 0};
  }
  return {Positive(std::asin(sin_x) * DEGREES),
          Positive(std::atan2(2 * (qx * qz + qw * qy), 1 - 2 * (qx * qx + qy * qy)) * DEGREES),
          Positive(std::atan2(2 * (qx * qy + qw * qz), 1 - 2 * (qx * qx + qz * qz)) * DEGREES)};
}

Quat Quat::FromEuler(Vec3 degrees) {
  return AngleAxis(degrees.y, {0, 1, 0}) * AngleAxis(degrees.x, {1, 0, 0}) * AngleAxis(degrees.z, {0, 0, 1});
}

Quat Quat::AngleAxis(float degrees, Vec3 axis) {
  const Vec3 unit = axis.Normalized();
  const double half = degrees / DEGREES / 2;
  const auto s = static_cast<float>(std::sin(half));
  return {unit.x * s, unit.y * s, unit.z * s, static_cast<float>(std::cos(half))};
}

Quat Quat::LookRotation(Vec3 forward, Vec3 up) {
  const Vec3 z = forward.Normalized();
  if (z == Vec3{}) return {};
  Vec3 x = Cross(up, z).Normalized();
  // With up parallel to forward the cross product vanishes, and another up is needed. Looking
  // straight up takes {0, 0, -1}, which leaves x at {1, 0, 0}.
  if (x == Vec3{}) x = Cross(std::abs(z.y) > 0.9f ? Vec3{0, 0, z.y > 0 ? -1.0f : 1.0f} : Vec3{0, 1, 0}, z).Normalized();
  return FromAxes(x, Cross(z, x), z);
}

Quat Quat::Slerp(Quat a, Quat b, float t) {
  t = Clamp01(t);
  float cosine = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
  if (cosine < 0) {  // the shorter way round
    b = {-b.x, -b.y, -b.z, -b.w};
    cosine = -cosine;
  }
  float from = 1 - t, to = t;
  // For nearly equal rotations the sine is too close to zero to divide by; the plain weights
  // serve, and the result is normalized below.
  if (cosine < 0.9995f) {
    const float angle = std::acos(cosine), sine = std::sin(angle);
    from = std::sin(angle * from) / sine;
    to = std::sin(angle * to) / sine;
  }
  const Quat q{a.x * from + b.x * to, a.y * from + b.y * to, a.z * from + b.z * to, a.w * from + b.w * to};
  const float length = std::sqrt(q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w);
  return length > 0 ? Quat{q.x / length, q.y / length, q.z / length, q.w / length} : Quat{};
}

Affine Affine::Place(Vec3 position, Quat rotation, Vec3 scale) {
  const Quat q = rotation;
  if (q.x == 0 && q.y == 0 && q.z == 0) return {{scale.x, 0, 0}, {0, scale.y, 0}, {0, 0, scale.z}, position};
  return {rotation * Vec3{scale.x, 0, 0}, rotation * Vec3{0, scale.y, 0}, rotation * Vec3{0, 0, scale.z}, position};
}

// Inverse calculates in double: what is written in world terms must read back the same.
Affine Affine::Inverse() const {
  struct Wide {
    double x, y, z;
  };
  const auto cross = [](Vec3 a, Vec3 b) {
    return Wide{double(a.y) * b.z - double(a.z) * b.y, double(a.z) * b.x - double(a.x) * b.z,
                double(a.x) * b.y - double(a.y) * b.x};
  };
  // The cross products of the columns, divided by the determinant, are the rows of the inverse.
  Wide rows[3] = {cross(y, z), cross(z, x), cross(x, y)};
  const double determinant = x.x * rows[0].x + x.y * rows[0].y + x.z * rows[0].z;
  if (determinant != 0) {
    for (Wide& row : rows) row = {row.x / determinant, row.y / determinant, row.z / determinant};
  } else {
    // The placement is flattened, so each axis is inverted by itself: scales of 2, 4 and 0 become
    // 0.5, 0.25 and 0.
    const Vec3 axes[3] = {x, y, z};
    for (int i = 0; i < 3; ++i) {
      const double square = axes[i].SqrLength();
      const double k = square > 0 ? 1 / square : 0;
      rows[i] = {axes[i].x * k, axes[i].y * k, axes[i].z * k};
    }
  }
  const auto narrow = [](double a, double b, double c) {
    return Vec3{static_cast<float>(a), static_cast<float>(b), static_cast<float>(c)};
  };
  // The new origin is chosen so that the old one maps to zero.
  const auto shift = [&](const Wide& row) { return -(row.x * origin.x + row.y * origin.y + row.z * origin.z); };
  // Affine stores columns, hence the rows are transposed here.
  return {narrow(rows[0].x, rows[1].x, rows[2].x), narrow(rows[0].y, rows[1].y, rows[2].y),
          narrow(rows[0].z, rows[1].z, rows[2].z), narrow(shift(rows[0]), shift(rows[1]), shift(rows[2]))};
}

}  // namespace engine

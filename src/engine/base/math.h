// Vectors, rotations, colours and rectangles of the scene. x right, y up, greater z farther from the camera.
#pragma once

#include <algorithm>
#include <cmath>

namespace engine {

struct Vec2 {
  float x = 0, y = 0;

  constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
  constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
  constexpr Vec2 operator-() const { return {-x, -y}; }
  constexpr Vec2 operator*(float k) const { return {x * k, y * k}; }
  constexpr Vec2 operator/(float k) const { return {x / k, y / k}; }
  constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
  constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
  constexpr Vec2& operator*=(float k) { return *this = *this * k; }
  constexpr float SqrLength() const { return x * x + y * y; }
  float Length() const { return std::sqrt(SqrLength()); }
  Vec2 Normalized() const;
};

struct Vec3 {
  float x = 0, y = 0, z = 0;

  constexpr Vec3() = default;
  constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
  constexpr Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}

  constexpr Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
  constexpr Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
  constexpr Vec3 operator-() const { return {-x, -y, -z}; }
  constexpr Vec3 operator*(float k) const { return {x * k, y * k, z * k}; }
  constexpr Vec3 operator/(float k) const { return {x / k, y / k, z / k}; }
  constexpr Vec3& operator+=(Vec3 o) { return *this = *this + o; }
  constexpr Vec3& operator-=(Vec3 o) { return *this = *this - o; }
  constexpr Vec3& operator*=(float k) { return *this = *this * k; }
  constexpr Vec2 XY() const { return {x, y}; }
  constexpr float SqrLength() const { return x * x + y * y + z * z; }
  float Length() const { return std::sqrt(SqrLength()); }
  Vec3 Normalized() const;  // zero for lengths up to 0.00001

  static constexpr Vec3 One() { return {1, 1, 1}; }
};

constexpr float Dot(Vec3 a, Vec3 b) {
  return a.x * b.x + a.y * b.y + a.z * b.z;
}
constexpr Vec3 Cross(Vec3 a, Vec3 b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
constexpr Vec3 Scaled(Vec3 a, Vec3 b) {
  return {a.x * b.x, a.y * b.y, a.z * b.z};
}

// Vectors count as equal when their squared distance is below 1e-10.
constexpr bool operator==(Vec2 a, Vec2 b) {
  return (a - b).SqrLength() < 9.99999944e-11f;
}
constexpr bool operator==(Vec3 a, Vec3 b) {
  return (a - b).SqrLength() < 9.99999944e-11f;
}

constexpr float Clamp01(float v) {
  return v < 0 ? 0 : v > 1 ? 1 : v;
}
constexpr float Lerp(float a, float b, float t) {
  return a + (b - a) * Clamp01(t);
}
constexpr Vec2 Lerp(Vec2 a, Vec2 b, float t) {
  return a + (b - a) * Clamp01(t);
}
constexpr Vec3 Lerp(Vec3 a, Vec3 b, float t) {
  return a + (b - a) * Clamp01(t);
}
bool Approximately(float a, float b);

// Quat is a rotation. a * b applies b first. Euler angles are degrees, applied z, then x, then y in world terms; read
// back they lie in 0 to 360.
struct Quat {
  float x = 0, y = 0, z = 0, w = 1;

  Quat operator*(Quat o) const;
  Vec3 operator*(Vec3 v) const;
  Quat Inverse() const { return {-x, -y, -z, w}; }
  Vec3 Euler() const;

  static Quat FromEuler(Vec3 degrees);
  static Quat AngleAxis(float degrees, Vec3 axis);
  static Quat LookRotation(Vec3 forward, Vec3 up = {0, 1, 0});
  static Quat Slerp(Quat a, Quat b, float t);  // t is clamped to 0..1
};

struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  constexpr Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
  constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
};
constexpr bool operator==(Color p, Color q) {
  const float r = p.r - q.r, g = p.g - q.g, b = p.b - q.b, a = p.a - q.a;
  return r * r + g * g + b * b + a * a < 9.99999944e-11f;
}
constexpr Color Lerp(Color p, Color q, float t) {
  t = Clamp01(t);
  return {p.r + (q.r - p.r) * t, p.g + (q.g - p.g) * t, p.b + (q.b - p.b) * t, p.a + (q.a - p.a) * t};
}

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  constexpr float Right() const { return x + width; }
  constexpr float Top() const { return y + height; }
  constexpr Vec2 Center() const { return {x + width / 2, y + height / 2}; }
  constexpr bool Contains(Vec2 p) const { return p.x >= x && p.x < Right() && p.y >= y && p.y < Top(); }
  constexpr bool operator==(const Rect&) const = default;
};

// Affine is a placement: three columns for the axes and one for the origin.
struct Affine {
  Vec3 x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1}, origin;

  static Affine Place(Vec3 position, Quat rotation, Vec3 scale);
  Vec3 Point(Vec3 p) const { return x * p.x + y * p.y + z * p.z + origin; }
  Vec3 Direction(Vec3 d) const { return x * d.x + y * d.y + z * d.z; }
  Affine operator*(const Affine& inner) const {
    return {Direction(inner.x), Direction(inner.y), Direction(inner.z), Point(inner.origin)};
  }
  Affine Inverse() const;  // of a flattened placement, the nearest useful one: a zero axis stays zero
};

}  // namespace engine

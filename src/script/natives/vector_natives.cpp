/*
 * Gives scripts vectors, rotations and transforms with their arithmetic. The functions are thin
 * adapters that take values and return new ones, except for Set_angles, which changes its
 * quaternion in place. VectorNatives binds them to the names and parameters that scripts use.
 */
#include <algorithm>
#include <cmath>

#include "core/text/tr.h"
#include "script/natives/core_natives.h"

namespace game {

namespace {

Vec3 Get_normalized(const Vec3& v) {
  return v.Normalized();
}
Quat Get_look_rot(const Vec3& v) {
  return Quat::LookRotation(v);
}
bool Vector3_Equals(Vec3 a, Vec3 b) {
  return a == b;
}
Vec3 Vector3_Add(Vec3 a, Vec3 b) {
  return a + b;
}
Vec3 Vector3_Sub(Vec3 a, Vec3 b) {
  return a - b;
}
Vec3 Vector3_Mult(Vec3 a, float v) {
  return a * v;
}
// Gives the angle in degrees. One square root serves for both lengths: for (1,0,0) and (0,2,0), d
// is sqrt(1 * 4) = 2, the dot product is 0, and acos(0) * 57.29578 is about 90.
float Vector3_Angle(Vec3 a, Vec3 b) {
  const float d = std::sqrt(a.SqrLength() * b.SqrLength());
  // A vector of no length has no direction, and dividing by d would give NaN.
  if (d < 1e-15f) return 0;
  // Rounding can push the quotient slightly past 1 or -1, where acos gives NaN.
  return std::acos(std::clamp(Dot(a, b) / d, -1.0f, 1.0f)) * 57.29578f;
}

Vec3 Get_angles(const Quat& q) {
  return q.Euler();
}
void Set_angles(Quat& q, Vec3 degrees) {
  q = Quat::FromEuler(degrees);
}
// Adding rotations means composing them, so the order of the operands matters.
Quat Quaternion_Add(Quat a, Quat b) {
  return a * b;
}
Vec3 Quaternion_Mult(Quat q, Vec3 v) {
  return q * v;
}

Vec3 Script_NewVector3(float x, float y, float z) {
  return {x, y, z};
}
Quat Script_NewQuaternion(float x, float y, float z) {
  return Quat::FromEuler({x, y, z});
}
TR Script_NewTR(Vec3 t, Quat r) {
  return {t, r};
}

}  // namespace

const NativeList& VectorNatives() {
  static const NativeList natives{
      Rec<Quat>("Quaternion", Quat{0, 0, 0, 0})
          .Property<Get_angles, Set_angles>("angles")
          .Method("Add", Quaternion_Add, {"v"})
          .Method("Mult", Quaternion_Mult, {"v"}),
      Rec<Vec3>("Vector3")
          .Field<&Vec3::x>("x")
          .Field<&Vec3::y>("y")
          .Field<&Vec3::z>("z")
          .ReadOnly<&Vec3::Length>("len")
          .ReadOnly<&Vec3::SqrLength>("len2")
          .ReadOnly<Get_normalized>("normalized")
          .ReadOnly<Get_look_rot>("look_rot")
          .Method("Equals", Vector3_Equals, {"v"})
          .Method("Add", Vector3_Add, {"v"})
          .Method("Sub", Vector3_Sub, {"v"})
          .Method("Mult", Vector3_Mult, {"v"})
          .Method("Angle", Vector3_Angle, {"v"}),
      Fn("NewVector3", Script_NewVector3, {"x", "y", "z"}),
      Fn("NewQuaternion", Script_NewQuaternion, {"x", "y", "z"}),
      Rec<TR>("TR").Field<&TR::t>("t").Field<&TR::r>("r"),
      Fn("NewTR", Script_NewTR, {"t", "r"}, Vec3(), Quat{0, 0, 0, 0}),
  };
  return natives;
}

}  // namespace game

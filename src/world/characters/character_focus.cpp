/*
 * Splits the turn towards a target between body and head. The body takes what exceeds the head's
 * reach, up to its own limit, and the head then turns on from where the body points. Init must run
 * first, on an owner with a parent, because the result builds on the rest rotations stored in two
 * child objects.
 */
#include "world/characters/character_focus.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace game {
namespace {

float DegreesBetween(Vec3 a, Vec3 b) {
  const float lengths = a.Length() * b.Length();
  if (lengths < 1e-15f) return 0;
  // Rounding can push the quotient just past 1, where acos gives NaN.
  return std::acos(std::clamp(Dot(a, b) / lengths, -1.0f, 1.0f)) * 180 / std::numbers::pi_v<float>;
}

// Stops at the goal. Towards what lies straight behind, it turns about the upright axis.
Vec3 TurnTowards(Vec3 from, Vec3 goal, float degrees) {
  const Vec3 across = Cross(from.Normalized(), goal.Normalized()).Normalized();
  const Vec3 axis = across == Vec3{} ? Vec3{0, 1, 0} : across;
  return Quat::AngleAxis(std::clamp(degrees, 0.0f, DegreesBetween(from, goal)), axis) * from;
}

}  // namespace

CharacterFocus& CharacterFocus::Init(Quat head_rotation, Quat body_rotation) {
  head_focus = &MakeFocus("head_rotation", head_rotation);
  body_focus = &MakeFocus("body_rotation", body_rotation);
  SceneObject& character = *Owner().Parent();
  poi = &SceneObject::Create("poi_" + Owner().Name(), &character);
  poi->transform.SetPosition(Placement().Position() + character.transform.Forward());
  return *this;
}

SceneObject& CharacterFocus::MakeFocus(const std::string& name, Quat rotation) {
  SceneObject& focus = SceneObject::Create(name, &Owner());
  focus.transform.SetRotation(rotation);
  return focus;
}

CharacterFocus::FocusRotation CharacterFocus::GetFocusRotation(Quat body, Quat head) const {
  // With no target the given rotations come back; mind that the result lists the head first and
  // the parameters the body.
  if (IsEmpty()) return {head, body};
  const Vec3 rest = Owner().Parent()->transform.Rotation() * default_rotation * Vec3{0, 0, 1};
  const Vec3 dir = target->transform.Position() - Placement().Position();
  // A target 40 degrees off gives -20, which TurnTowards clamps to no turn at all. At 70 degrees
  // the body turns 10 and the head 60; at 120 the body stops at 15 and the head at 75.
  const float body_turn = std::min(DegreesBetween(rest, dir) - MAX_HEAD_ANGLE, MAX_BODY_ANGLE);
  const Vec3 body_dir = TurnTowards(rest, dir, body_turn);
  const Vec3 head_dir = TurnTowards(body_dir, dir, MAX_HEAD_ANGLE);
  return {Quat::LookRotation(head_dir) * head_focus->transform.LocalRotation(),
          Quat::LookRotation(body_dir) * body_focus->transform.LocalRotation()};
}

}  // namespace game

#include "world/characters/puppet.h"

#include <cmath>

#include "world/rendering/iso.h"

namespace game {
namespace {

constexpr float UNDECIDED_HEADING = 0.1f;  // so nearly along the view that the figure stays as it was
constexpr float LOOK_BACK_HEADING = 0.2f;
constexpr float NOD_DEGREES = 25;  // for looking straight up or down

}  // namespace

// No clip leads the head, so nothing else takes back the turn of the last frame.
void Puppet::Update() {
  head->transform.SetLocalRotation({});
}

void Puppet::Face() {
  static const Quat view = Quat::FromEuler(Iso::VIEW_ANGLES);
  static const Vec3 right = view * Vec3{1, 0, 0};

  const float heading = Dot(Placement().Forward(), right);
  if (std::abs(heading) > UNDECIDED_HEADING) faces_left = heading < 0;
  const float side = faces_left ? -1 : 1;
  figure->transform.SetRotation(view);
  figure->transform.SetLocalScale({side * size, size, size});

  const Vec3 look = head->transform.Forward();
  const float turn = Dot(look, right) * side < -LOOK_BACK_HEADING ? -1 : 1;
  neck->transform.SetLocalScale({turn, 1, 1});
  neck->transform.SetLocalEuler({0, 0, look.y * NOD_DEGREES * turn});
}

void Puppet::Rebind(const CloneMap& map) {
  figure = map(figure);
  head = map(head);
  neck = map(neck);
}

}  // namespace game

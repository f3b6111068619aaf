#include "match3/view/motion/spring_list.h"

#include <algorithm>
#include <cmath>

namespace game {
namespace {

void Start(SpringInfo& spring, const SpringParams& params) {
  spring.ttl = params.ttl;
  spring.velocity = params.velocity;
  spring.val = params.value;
  spring.target = params.target;
  spring.zeta = params.zeta;
  spring.omega = params.omega;
}

}  // namespace

const SpringInfo SpringInfo::empty_spring;

// Tick takes one implicit step, which stays bounded however long the frame is.
void SpringInfo::Tick(float h) {
  if (IsDone()) return;
  ttl -= h;
  const float damping = 1 + 2 * h * zeta * omega;
  const float pull = h * omega * omega;
  const float divisor = damping + h * pull;
  const float old_velocity = velocity;
  velocity = (old_velocity + pull * (target - val)) / divisor;
  val = (val * damping + h * old_velocity + h * pull * target) / divisor;

  Transform& place = transform->transform;
  if (type == SpringType::Scale) place.SetLocalScale({val, val, place.LocalScale().z});
  if (type == SpringType::OffsetY) Offset(&Vec3::y);
  if (type == SpringType::OffsetX) Offset(&Vec3::x);
}

void SpringInfo::Offset(float Vec3::*axis) {
  constexpr float ROUNDING = 1e-4f;
  Vec3 position = transform->transform.Position();
  float& at = position.*axis;
  if (std::abs(at - placed) < ROUNDING) at -= offset;  // nobody has placed it anew
  offset = val;
  placed = at += val;
  transform->transform.SetPosition(position);
}

SpringInfo SpringList::AddUniqueOffsetScale(SceneObject& transform, const SpringParams& params) {
  return AddUniqueOffset(SpringType::Scale, transform, params);
}

SpringInfo SpringList::AddUniqueOffsetY(SceneObject& transform, const SpringParams& params) {
  return AddUniqueOffset(SpringType::OffsetY, transform, params);
}

SpringInfo SpringList::AddUniqueOffsetX(SceneObject& transform, const SpringParams& params) {
  return AddUniqueOffset(SpringType::OffsetX, transform, params);
}

SpringInfo SpringList::AddUniqueOffset(SpringType type, SceneObject& transform, const SpringParams& params) {
  SpringInfo spring = Find(type, transform);
  if (spring.IsDone()) return AddSpring(type, transform, params);
  Start(spring, params);
  Save(spring);
  return spring;
}

SpringInfo SpringList::AddSpring(SpringType type, SceneObject& transform, const SpringParams& params) {
  SpringInfo& spring = list.emplace_back();
  spring.id = ++ids;
  spring.type = type;
  spring.transform = &transform;
  Start(spring, params);
  return spring;
}

SpringInfo SpringList::Find(SpringType type, const SceneObject& transform) const {
  for (const SpringInfo& spring : list)
    if (spring.type == type && spring.transform == &transform) return spring;
  return SpringInfo::empty_spring;
}

void SpringList::Save(const SpringInfo& info) {
  const auto found = std::find_if(list.rbegin(), list.rend(), [&](const SpringInfo& s) { return s.id == info.id; });
  if (found != list.rend())
    *found = info;
  else
    list.push_back(info);
}

void SpringList::Tick(float dt) {
  for (std::size_t i = list.size(); i-- > 0;) {
    list[i].Tick(dt);
    if (list[i].IsDone()) list.erase(list.begin() + static_cast<std::ptrdiff_t>(i));
  }
}

void SpringList::Remove(const SceneObject& transform) {
  std::erase_if(list, [&](const SpringInfo& spring) { return spring.transform == &transform; });
}

bool SpringList::Has(const SceneObject& transform) const {
  return std::any_of(list.begin(), list.end(),
                     [&](const SpringInfo& spring) { return spring.transform == &transform; });
}

}  // namespace game

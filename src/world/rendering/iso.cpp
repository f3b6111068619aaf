/*
 * Turns a place on the ground into a sorting order and writes it to the renderers of an object.
 * Iso and IsoDepth remember the last order and skip the walk over the children while it stays the
 * same; IsoMask builds its range on the order that IsoDepth has stored.
 */
#include "world/rendering/iso.h"

#include <vector>

#include "common/object_tree.h"
#include "engine/base/numbers.h"
#include "engine/drawing/renderer.h"
#include "engine/drawing/sprite_mask.h"

namespace game {

int Iso::CalcOrder(Vec3 position) {
  return ORIGIN_ORDER - Round(double(position.x + position.z));
}

void Iso::Apply(Component& component, int order) {
  static std::vector<Renderer*> rs;
  component.Owner().CollectInChildren(rs);
  for (Renderer* renderer : rs) renderer->order = order;
  // The list is shared by all calls, so it is emptied to keep no pointers to renderers that may
  // go.
  rs.clear();
}

void Iso::Update() {
  const int order = CalcOrder(Placement().Position());
  if (order == curr_order) return;
  curr_order = order;
  Apply();
}

void IsoDepth::UpdateOrder(int offset) {
  offset_order = offset;
  const int order = Iso::CalcOrder(Placement().Position()) + offset;
  if (order == curr_order) return;
  curr_order = order;
  Iso::Apply(*this, order);
}

void IsoMask::Start() {
  const auto* depth = Owner().GetInParents<IsoDepth>();
  if (!depth) FailMissingComponent(Owner(), typeid(IsoDepth));
  auto& mask = AsComponent<SpriteMask>(Owner());
  mask.front_order = depth->curr_order + front;
  mask.back_order = depth->curr_order + back;
}

}  // namespace game

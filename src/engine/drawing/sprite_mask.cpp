/*
 * Keeps each enabled mask in the stage's list and works out where and for which orders it cuts.
 */
#include "engine/drawing/sprite_mask.h"

#include "engine/device/stage.h"
#include "engine/scene/scene_object.h"

namespace engine {

void SpriteMask::OnEnabled() {
  Stage::Get().masks.push_back(this);
}
void SpriteMask::OnDisabled() {
  std::erase(Stage::Get().masks, this);
}

std::array<Vec2, 4> SpriteMask::Corners() const {
  // The given size counts only if both sides are above 0. Otherwise a sprite 152 pixels wide makes
  // 2 units, and no sprite makes 1 x 1.
  const Vec2 own = size.x > 0 && size.y > 0 ? size : sprite ? sprite->Size() / PIXELS_PER_UNIT : Vec2{1, 1};
  const Vec2 half = own / 2;
  const Affine& world = Placement().ToWorld();
  return {world.Point({-half.x, -half.y}).XY(), world.Point({half.x, -half.y}).XY(), world.Point({half.x, half.y}).XY(),
          world.Point({-half.x, half.y}).XY()};
}

bool SpriteMask::Covers(SortingLayer layer, int order) const {
  return layer == sorting_layer && order >= back_order && order <= front_order;
}

}  // namespace engine

// SpriteMask cuts renderers that ask for it: those with an order from back_order up to and including
// front_order. It cuts along the rectangle of its sprite, or of the given size, wherever it is turned to.
#pragma once

#include <array>

#include "engine/drawing/sprite.h"
#include "engine/scene/component.h"
#include "engine/scene/fields.h"
#include "engine/scene/layers.h"

namespace engine {

class SpriteMask : public Component {
 public:
  static constexpr const char* NAME = "sprite_mask";

  std::array<Vec2, 4> Corners() const;  // in the world, counter-clockwise unless mirrored
  bool Covers(SortingLayer layer, int order) const;

  static void Fields(auto& field) {
    field("sprite", &SpriteMask::sprite);
    field("size", &SpriteMask::size);
    field("sorting_layer", &SpriteMask::sorting_layer);
    field("back_order", &SpriteMask::back_order);
    field("front_order", &SpriteMask::front_order);
  }

  Ref<Sprite> sprite;
  Vec2 size;  // in units; 0: the sprite's own
  SortingLayer sorting_layer;
  int back_order = -2147483647 - 1, front_order = 2147483647;

  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace engine

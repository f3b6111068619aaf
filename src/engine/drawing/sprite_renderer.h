// SpriteRenderer draws a sprite in the world, 76 of its pixels to a unit.
#pragma once

#include "engine/drawing/renderer.h"
#include "engine/drawing/sprite.h"

namespace engine {

enum class SpriteFit { Simple, Sliced, Tiled };
constexpr auto NamesOf(SpriteFit) {
  return Names("simple", "sliced", "tiled");
}

class SpriteRenderer : public Renderer {
 public:
  static constexpr const char* NAME = "sprite";

  void Draw(Painter& painter) override;
  Vec2 LocalSize() const;  // as shown at scale 1
  Rect LocalBounds() const override;

  static void Fields(auto& field) {
    Renderer::Fields(field);
    field("sprite", &SpriteRenderer::sprite);
    field("color", &SpriteRenderer::color);
    field("size", &SpriteRenderer::size);
    field("fit", &SpriteRenderer::fit);
    field("flip_x", &SpriteRenderer::flip_x);
    field("flip_y", &SpriteRenderer::flip_y);
  }

  Ref<Sprite> sprite;
  Color color;
  Vec2 size;  // in units, for a stretched, sliced or tiled sprite; 0: the sprite's own
  SpriteFit fit = SpriteFit::Simple;
  bool flip_x = false, flip_y = false;
};

}  // namespace engine

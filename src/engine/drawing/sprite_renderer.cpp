/*
 * Lays a sprite around its pivot and has the painter draw it sliced, tiled or stretched.
 */
#include "engine/drawing/sprite_renderer.h"

#include "engine/drawing/painter.h"
#include "engine/scene/scene_object.h"

namespace engine {

Vec2 SpriteRenderer::LocalSize() const {
  if (size.x > 0 && size.y > 0) return size;
  return sprite ? sprite->Size() / PIXELS_PER_UNIT : Vec2{};
}

Rect SpriteRenderer::LocalBounds() const {
  const Vec2 shown = LocalSize();
  const Vec2 pivot = sprite ? sprite->Pivot() : Vec2{0.5f, 0.5f};
  // A flip mirrors the pivot too, so the same point of the picture stays on the object's position:
  // width 2 with pivot 0.25 begins at -0.5, flipped at -1.5.
  return {-shown.x * (flip_x ? 1 - pivot.x : pivot.x), -shown.y * (flip_y ? 1 - pivot.y : pivot.y), shown.x, shown.y};
}

void SpriteRenderer::Draw(Painter& painter) {
  if (!sprite) return;
  constexpr float UNIT = 1 / PIXELS_PER_UNIT;
  if (fit == SpriteFit::Sliced)
    painter.DrawSliced(*sprite, LocalBounds(), color, UNIT);
  else if (fit == SpriteFit::Tiled)
    painter.DrawTiled(*sprite, LocalBounds(), color, UNIT);
  else
    painter.DrawSprite(*sprite, LocalBounds(), color, flip_x, flip_y);
}

}  // namespace engine

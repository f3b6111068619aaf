// RawImage shows what a camera has drawn into a render texture, or a part of a sprite's picture.
#pragma once

#include "engine/canvas/graphic.h"
#include "engine/drawing/render_texture.h"
#include "engine/drawing/sprite.h"

namespace engine {

class RawImage : public Graphic {
 public:
  static constexpr const char* NAME = "raw_image";

  void Draw(Painter& painter) override;

  static void Fields(auto& field) {
    Graphic::Fields(field);
    field("sprite", &RawImage::sprite);
    field("part", &RawImage::part);
  }

  Ref<RenderTexture> texture;  // goes before the sprite
  Ref<Sprite> sprite;
  Rect part{0, 0, 1, 1};
};

}  // namespace engine

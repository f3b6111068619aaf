/*
 * Draws a part of a render texture, or of a sprite if there is no texture, over the graphic's
 * rectangle.
 */
#include "engine/canvas/raw_image.h"

#include "engine/drawing/painter.h"
#include "engine/drawing/texture.h"

namespace engine {

void RawImage::Draw(Painter& painter) {
  const Rect where = Rectangle().LocalRect();
  if (texture) {
    Texture& pixels = texture->Pixels();
    // A waiting picture can be drawn straight into place only when shown whole; otherwise its
    // pixels must be drawn first.
    if (pixels.waits && part == Rect{0, 0, 1, 1} && painter.DrawInPlace(pixels.painted, where, color)) return;
    pixels.DrawWaiting();
    const float width = float(texture->Width()), height = float(texture->Height());
    // part counts from the bottom, the pixels from the top: at a height of 200, a part from 0.25
    // to 0.75 begins at (1 - 0.75) * 200 = 50.
    painter.DrawTexture(pixels, {part.x * width, (1 - part.Top()) * height, part.width * width, part.height * height},
                        where, color);
  } else if (sprite) {
    painter.DrawPart(*sprite, part, where, color);
  }
}

}  // namespace engine

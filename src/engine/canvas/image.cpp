/*
 * Paints a sprite, or a plain coloured rectangle if there is none. Draw settles the target
 * rectangle first, narrowed to the sprite's proportions if keep_shape is set, and then picks the
 * painter's call by kind. A filled image goes on to DrawFilled, which draws the whole picture but
 * clips it to what Shorten leaves.
 */
#include "engine/canvas/image.h"

#include <algorithm>

#include "engine/drawing/painter.h"

namespace engine {

void Image::Draw(Painter& painter) {
  Rect where = Rectangle().LocalRect();
  if (where.width <= 0 || where.height <= 0) return;
  if (!sprite) {
    if (kind == ImageKind::Filled) Shorten(where);
    return painter.Fill(where, color);
  }
  const Sprite& picture = *sprite;
  if (keep_shape) {
    const Vec2 size = picture.Size();
    // The smaller ratio wins, so that the whole sprite fits: 100 x 50 in a rectangle of 200 x 200
    // gets scale 2 and becomes 200 x 100.
    const float scale = std::min(where.width / size.x, where.height / size.y);
    const Vec2 middle = where.Center();
    where = {middle.x - size.x * scale / 2, middle.y - size.y * scale / 2, size.x * scale, size.y * scale};
  }
  switch (kind) {
    case ImageKind::Auto:
    case ImageKind::Sliced:
      if (picture.HasBorder()) return painter.DrawSliced(picture, where, color, 1, border_scale);
      [[fallthrough]];
    case ImageKind::Simple: return painter.DrawSprite(picture, where, color);
    case ImageKind::Tiled: return painter.DrawTiled(picture, where, color, 1);
    case ImageKind::Filled: return DrawFilled(painter, picture, where);
  }
}

void Image::DrawFilled(Painter& painter, const Sprite& picture, Rect where) const {
  if (fill_from == FillFrom::Clockwise || fill_from == FillFrom::Counterclockwise)
    return painter.DrawRadial(picture, where, color, fill_amount, fill_from == FillFrom::Clockwise);
  if (fill_amount <= 0) return;
  // Cutting keeps the corners of a sliced bar round at its full end.
  Rect shown = where;
  Shorten(shown);
  painter.PushClip(painter.PixelQuad(shown));
  if (picture.HasBorder())
    painter.DrawSliced(picture, where, color, 1, border_scale);
  else
    painter.DrawSprite(picture, where, color);
  painter.PopClip();
}

void Image::Shorten(Rect& where) const {
  const float part = Clamp01(fill_amount);
  // The moves must come before the cuts, as they need the full size: with width 200 and part 0.25,
  // Right moves x by 150 and then leaves width 50.
  if (fill_from == FillFrom::Right) where.x += where.width * (1 - part);
  if (fill_from == FillFrom::Top) where.y += where.height * (1 - part);
  if (fill_from == FillFrom::Left || fill_from == FillFrom::Right) where.width *= part;
  if (fill_from == FillFrom::Bottom || fill_from == FillFrom::Top) where.height *= part;
}

void Image::SetNativeSize() {
  if (sprite) Rectangle().SetSize(sprite->Size());
}

}  // namespace engine

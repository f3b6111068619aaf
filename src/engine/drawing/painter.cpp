/*
 * Turns rectangles, sprites and polygons given in an object's space into indexed triangles,
 * batched by texture, in list_. SetSpace folds the view and the object's placement into pixel
 * axes, which the drawing calls use to place corners and to choose a texture of fitting size. Most
 * calls then pass through DrawTexture, which shades and places four corners, to DrawPolygon, which
 * drops what is off the screen and cuts the rest by clips and masks before Emit appends it. Begin
 * must come first, and a change of view reaches the pixel axes only with the next SetSpace.
 */
#include "engine/drawing/painter.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/sprite.h"
#include "engine/drawing/texture.h"

namespace engine {
namespace {

float CrossOf(Vec2 a, Vec2 b) {
  return a.x * b.y - a.y * b.x;
}

DrawVertex Between(const DrawVertex& a, const DrawVertex& b, float t) {
  const auto mix = [t](float p, float q) { return p + (q - p) * t; };
  // The cast cuts off the fraction, so adding 0.5 first rounds to the nearest: a quarter of the
  // way from 10 to 20 is 12.5 and becomes 13.
  const auto byte = [&](std::uint8_t p, std::uint8_t q) { return std::uint8_t(mix(p, q) + 0.5f); };
  return {
      mix(a.x, b.x),
      mix(a.y, b.y),
      {byte(a.color.r, b.color.r), byte(a.color.g, b.color.g), byte(a.color.b, b.color.b), byte(a.color.a, b.color.a)},
      mix(a.u, b.u),
      mix(a.v, b.v)};
}

}  // namespace

void Painter::Begin(const Affine& view, Rect pixels) {
  list_.Clear();
  whole_view_ = view;
  pixels_ = pixels;
  Recover();
}

// What is already in the list stays; only the state for further drawing goes back to its start.
// The view has to be restored before SetSpace, which reads it.
void Painter::Recover() {
  view_ = whole_view_;
  inside_.clear();
  masks_.clear();
  SetTint({});
  SetSpace({});
}

void Painter::SetSpace(const Affine& to_world) {
  axis_x_ = view_.Direction(to_world.x).XY();
  axis_y_ = view_.Direction(to_world.y).XY();
  axis_z_ = view_.Direction(to_world.z).XY();
  origin_ = view_.Point(to_world.origin).XY();
  // Pictures that are turned to face a camera that is turned itself stand straight but for rounding.
  constexpr float ROUNDING = 1e-5f;
  // The limit is relative to the axis, so it holds at any zoom: with 100 pixels along x, a slant
  // below 0.001 becomes 0. IsStraight compares with exactly 0 and would otherwise refuse such a
  // picture.
  if (std::abs(axis_x_.y) < ROUNDING * std::abs(axis_x_.x)) axis_x_.y = 0;
  if (std::abs(axis_y_.x) < ROUNDING * std::abs(axis_y_.y)) axis_y_.x = 0;
}

// The origin's distance from the middle is scaled along with the axes, so the middle stays where
// it is. With middle 100, origin 40 and scale 2 the origin goes to -20, and the point once 60 to
// its right, now 120, is still at 100.
Affine Painter::Zoom(Vec2 middle, float scale) {
  const Affine before = view_;
  view_ = {view_.x * scale, view_.y * scale, view_.z * scale, Vec3(middle) + (view_.origin - Vec3(middle)) * scale};
  return before;
}

void Painter::SetTint(Color tint, Blend blend) {
  tint_ = tint;
  blend_ = blend;
}

// Colours are multiplied by their alpha here. Blend::Add also writes an alpha of 0, which in
// premultiplied blending leaves the ground undimmed. Under a white tint, red at alpha 0.5 gives
// 128, 0, 0, 128, or 128, 0, 0, 0 when added. All four zero means that nothing would show, and
// callers test for that.
DrawColor Painter::Shade(Color color) const {
  color = color * tint_;
  const float alpha = Clamp01(color.a);
  const auto byte = [](float v) { return std::uint8_t(Clamp01(v) * 255 + 0.5f); };
  return {byte(Clamp01(color.r) * alpha), byte(Clamp01(color.g) * alpha), byte(Clamp01(color.b) * alpha),
          blend_ == Blend::Add ? std::uint8_t(0) : byte(alpha)};
}

// The corners run top left, top right, bottom right, bottom left; DrawTexture and DrawInPlace rely
// on this order.
Quad Painter::PixelQuad(Rect local) const {
  return {ToPixels({local.x, local.Top()}), ToPixels({local.Right(), local.Top()}), ToPixels({local.Right(), local.y}),
          ToPixels({local.x, local.y})};
}

// These points are in the world already, so they go through the view alone and the current space
// plays no part.
Quad Painter::PixelQuad(const std::array<Vec2, 4>& world) const {
  Quad quad;
  for (std::size_t i = 0; i < 4; ++i) quad[i] = view_.Point(world[i]).XY();
  return quad;
}

// Tests the box around the four corners, so a turned rectangle near a corner of the screen may
// pass although none of it shows. In pixels y grows downwards, so pixels_.Top() is the lower edge
// here.
bool Painter::IsVisible(Rect local) const {
  const Quad quad = PixelQuad(local);
  const auto [left, right] = std::minmax({quad[0].x, quad[1].x, quad[2].x, quad[3].x});
  const auto [top, bottom] = std::minmax({quad[0].y, quad[1].y, quad[2].y, quad[3].y});
  return right > pixels_.x && left < pixels_.Right() && bottom > pixels_.y && top < pixels_.Top();
}

// Each edge is rounded by itself and brought back to local units, so rectangles that share an edge
// still meet. One from 10.6 to 11.3 pixels ends up with no width, and DrawTexture skips it.
// IsStraight also ensures that the divisors are not 0.
Rect Painter::Snapped(Rect where) const {
  if (!IsStraight()) return where;
  const float left = std::round(ToPixels({where.x, 0}).x), right = std::round(ToPixels({where.Right(), 0}).x);
  const float bottom = std::round(ToPixels({0, where.y}).y), top = std::round(ToPixels({0, where.Top()}).y);
  return {(left - origin_.x) / axis_x_.x, (bottom - origin_.y) / axis_y_.y, (right - left) / axis_x_.x,
          (top - bottom) / axis_y_.y};
}

Rect Painter::OnPixels(Rect where, Vec2 size) const {
  const Vec2 scale = PixelsPerUnit();
  // Up to one pixel of difference is taken up by resizing the rectangle to the texture: 31.4
  // pixels for a picture of 32 become 32, one texel for each pixel. A mirrored rectangle with
  // negative width or height stays as it is unless it is that small.
  if (!IsStraight() || std::abs(size.x - where.width * scale.x) > 1 || std::abs(size.y - where.height * scale.y) > 1)
    return where;
  const Vec2 corner = ToPixels({where.x, where.Top()});
  return {(std::round(corner.x) - origin_.x) / axis_x_.x, (std::round(corner.y) + size.y - origin_.y) / axis_y_.y,
          size.x / axis_x_.x, -size.y / axis_y_.y};
}

void Painter::Fill(Rect where, Color color) {
  DrawTexture(Texture::White(), {0, 0, 1, 1}, Snapped(where), color);
}

void Painter::DrawSprite(const Sprite& sprite, Rect where, Color color, bool flip_x, bool flip_y) {
  if (where.width == 0 || where.height == 0 || !IsVisible(where)) return;
  const Vec2 scale = PixelsPerUnit();
  const Vec2 pixels{std::abs(where.width) * scale.x, std::abs(where.height) * scale.y};
  const Texture& texture = sprite.Drawn(pixels);
  // One texel on each side of the texture is edge, not picture, hence the 2.
  const Vec2 drawn{float(texture.Width() - 2), float(texture.Height() - 2)};
  where = OnPixels(where, drawn);
  // Half of the clear edge belongs to the picture: it smoothes the sides.
  const Vec2 edge{where.width / drawn.x / 2, where.height / drawn.y / 2};
  where = {where.x - edge.x, where.y - edge.y, where.width + 2 * edge.x, where.height + 2 * edge.y};
  // Runs from the middle of the first texel to the middle of the last, matching the widened
  // rectangle: a picture of 32 takes 33 texels, from 0.5 to 33.5.
  Rect texels{0.5f, 0.5f, drawn.x + 1, drawn.y + 1};
  // A negative width read from the far end mirrors the picture, since DrawTexture takes left and
  // right as they come: 33.5 with width -33 ends at 0.5.
  if (flip_x) texels = {texels.Right(), texels.y, -texels.width, texels.height};
  if (flip_y) texels = {texels.x, texels.Top(), texels.width, -texels.height};
  DrawTexture(texture, texels, where, color);
}

void Painter::DrawSliced(const Sprite& sprite, Rect where, Color color, float unit, float border_scale) {
  if (!IsVisible(where)) return;
  const Insets& border = sprite.Border();
  // Corners that would overlap shrink together.
  float size = unit * border_scale;
  // With borders of 10 and 10 sprite pixels and a width of 10 units, a size of 1 drops to 0.5, and
  // the two corners just meet at 5 units each.
  if (border.Width() > 0) size = std::min(size, where.width / border.Width());
  if (border.Height() > 0) size = std::min(size, where.height / border.Height());
  if (size <= 0) return;
  where = Snapped(where);
  const Texture& texture = sprite.Drawn(Vec2{sprite.Size().x, sprite.Size().y} * (size * PixelsPerUnit().x));
  // Sprite pixels covered by one texel, as the chosen texture may be smaller or larger than the
  // sprite. At 64 sprite pixels on 32 texels it is 2, so a border of 10 takes 5 texels and the
  // first inner cut in u is at 6.
  const Vec2 texel{sprite.Size().x / float(texture.Width() - 2), sprite.Size().y / float(texture.Height() - 2)};
  const float width = float(texture.Width()), height = float(texture.Height());
  const float left = border.left * size, right = border.right * size;
  const float top = border.top * size, bottom = border.bottom * size;
  const Vec2 edge{texel.x * size / 2, texel.y * size / 2};
  // Four cuts each way make the nine cells. The outer cuts lie half a texel beyond the rectangle,
  // as in DrawSprite. Both y and v go from the top down, so that a row means the same in each.
  const float x[] = {where.x - edge.x, where.x + left, where.Right() - right, where.Right() + edge.x};
  const float y[] = {where.Top() + edge.y, where.Top() - top, where.y + bottom, where.y - edge.y};
  const float u[] = {0.5f, 1 + border.left / texel.x, width - 1 - border.right / texel.x, width - 0.5f};
  const float v[] = {0.5f, 1 + border.top / texel.y, height - 1 - border.bottom / texel.y, height - 0.5f};
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column)
      DrawTexture(texture, {u[column], v[row], u[column + 1] - u[column], v[row + 1] - v[row]},
                  {x[column], y[row + 1], x[column + 1] - x[column], y[row] - y[row + 1]}, color);
}

void Painter::DrawTiled(const Sprite& sprite, Rect where, Color color, float unit) {
  const Vec2 tile = sprite.Size() * unit;
  if (tile.x <= 0 || tile.y <= 0 || !IsVisible(where)) return;
  constexpr float MOST_TILES = 256;
  // Beyond this count in either direction nothing is drawn at all, which bounds the work for tiny
  // tiles.
  if (where.width / tile.x > MOST_TILES || where.height / tile.y > MOST_TILES) return;
  // The margin of a thousandth of a tile keeps rounding in the repeated steps from adding a sliver
  // of a tile at the end.
  for (float y = where.Top(); y > where.y + tile.y / 1000; y -= tile.y)
    for (float x = where.x; x < where.Right() - tile.x / 1000; x += tile.x) {
      // Tiles at the right and bottom are cut, not squeezed. With 0.5 left of a tile 2 high, the
      // part starts at 0.75 and is 0.25 high: the top quarter of the picture.
      const float width = std::min(tile.x, where.Right() - x), height = std::min(tile.y, y - where.y);
      DrawPiece(sprite, {0, 1 - height / tile.y, width / tile.x, height / tile.y}, {x, y - height, width, height},
                color, false, false);
    }
}

void Painter::DrawPart(const Sprite& sprite, Rect part, Rect where, Color color) {
  if (part.width == 0 || part.height == 0 || !IsVisible(where)) return;
  const Vec2 scale = PixelsPerUnit();
  // The texture is chosen for the whole sprite at this scale: a quarter of its width shown on 100
  // pixels asks for 400.
  const Texture& texture =
      sprite.Drawn({where.width * scale.x / std::abs(part.width), where.height * scale.y / std::abs(part.height)});
  const float width = float(texture.Width() - 2), height = float(texture.Height() - 2);
  // Parts count from the bottom and texels from the top, hence 1 - Top(). The added 1 steps over
  // the edge texel.
  DrawTexture(texture, {1 + part.x * width, 1 + (1 - part.Top()) * height, part.width * width, part.height * height},
              where, color);
}

void Painter::DrawPiece(const Sprite& sprite, Rect part, Rect where, Color color, bool outer_right, bool outer_bottom) {
  if (!IsVisible(where)) return;
  const Vec2 scale = PixelsPerUnit();
  const Texture& texture = sprite.Drawn({where.width * scale.x / part.width, where.height * scale.y / part.height});
  const float width = float(texture.Width() - 2), height = float(texture.Height() - 2);
  Rect texels{1 + part.x * width, 1 + (1 - part.Top()) * height, part.width * width, part.height * height};
  where = Snapped(where);
  const Vec2 pixels{std::round(where.width * scale.x), std::round(where.height * scale.y)};
  // Close to one texel a pixel, the piece is shown unscaled from a whole texel; otherwise it is
  // stretched.
  if (IsStraight() && std::abs(pixels.x - texels.width) <= 1.5f && std::abs(pixels.y - texels.height) <= 1.5f) {
    // A texel on the edge would show some of the next piece.
    constexpr float ROUNDING = 0.01f;
    // An inner piece from texel 11.67 to 22.33 on 10 pixels starts at 12 and loses its remainder
    // on the right. An outer right piece is aligned to its last whole texel instead. ROUNDING
    // keeps 12.0001 from being taken for 13.
    const float left = outer_right ? std::floor(texels.Right() + ROUNDING) - pixels.x : std::ceil(texels.x - ROUNDING);
    const float top = outer_bottom ? std::floor(texels.Top() + ROUNDING) - pixels.y : std::ceil(texels.y - ROUNDING);
    texels = {left, top, pixels.x, pixels.y};
  } else {
    // Half a texel less on each side keeps smooth sampling from mixing in the neighbour.
    texels = {texels.x + 0.5f, texels.y + 0.5f, texels.width - 1, texels.height - 1};  // nothing of the next piece
  }
  DrawTexture(texture, texels, where, color);
}

void Painter::DrawRadial(const Sprite& sprite, Rect where, Color color, float amount, bool clockwise) {
  amount = Clamp01(amount);
  if (amount <= 0 || !IsVisible(where)) return;
  // The full picture goes through DrawSprite and so gets its whole pixels and smooth sides.
  if (amount >= 1) return DrawSprite(sprite, where, color);
  const Vec2 scale = PixelsPerUnit();
  const Texture& texture = sprite.Drawn({where.width * scale.x, where.height * scale.y});
  const DrawColor shade = Shade(color);
  if (shade == DrawColor{0, 0, 0, 0}) return;
  const auto corner = [&](Vec2 from_center) {  // in halves of the rectangle
    // Only the place on the rectangle is mirrored, before both the pixel and the texel are derived
    // from it, so the sweep turns round but the picture does not.
    if (!clockwise) from_center.x = -from_center.x;
    const Vec2 at{0.5f + from_center.x / 2, 0.5f + from_center.y / 2};
    const Vec2 pixel = ToPixels({where.x + at.x * where.width, where.y + at.y * where.height});
    const float width = float(texture.Width()), height = float(texture.Height());
    return DrawVertex{pixel.x, pixel.y, shade, (1 + at.x * (width - 2)) / width,
                      (1 + (1 - at.y) * (height - 2)) / height};
  };
  // The edge goes around the square from the top's middle, corner by corner, up to where the ray leaves it.
  constexpr Vec2 AROUND[] = {{0, 1}, {1, 1}, {1, -1}, {-1, -1}, {-1, 1}, {0, 1}};
  // The share of the turn at which each point of AROUND is reached; the top right corner comes at
  // an eighth. Both arrays must keep the same length and order.
  constexpr float TURN[] = {0, 0.125f, 0.375f, 0.625f, 0.875f, 1};
  const float angle = amount * 6.2831853f;
  const Vec2 ray{std::sin(angle), std::cos(angle)};
  // Dividing by the larger part stretches the ray to the edge of the square: a quarter turn gives
  // {1, 0}, the middle of the right side.
  const Vec2 last = ray / std::max(std::abs(ray.x), std::abs(ray.y));
  // For an amount of 0.25 there are two triangles: one from the top's middle to the corner, and
  // one from there to `last`, as the next corner at 0.375 is too far.
  for (int i = 0; i < 5 && TURN[i] < amount; ++i) {
    const std::array<DrawVertex, 3> piece{corner({0, 0}), corner(AROUND[i]),
                                          corner(TURN[i + 1] <= amount ? AROUND[i + 1] : last)};
    DrawPolygon(texture, piece);
  }
}

void Painter::DrawTexture(const Texture& texture, Rect texels, Rect where, Color color) {
  const DrawColor shade = Shade(color);
  if (shade == DrawColor{0, 0, 0, 0} || where.width == 0 || where.height == 0) return;
  const Quad at = PixelQuad(where);
  const float width = float(texture.Width()), height = float(texture.Height());
  const float left = texels.x / width, right = texels.Right() / width;
  // Texels count downwards, so the Top() of this rectangle is its lower edge in the texture.
  const float top = texels.y / height, bottom = texels.Top() / height;
  const std::array<DrawVertex, 4> corners{{{at[0].x, at[0].y, shade, left, top},
                                           {at[1].x, at[1].y, shade, right, top},
                                           {at[2].x, at[2].y, shade, right, bottom},
                                           {at[3].x, at[3].y, shade, left, bottom}}};
  DrawPolygon(texture, corners);
}

bool Painter::DrawInPlace(const DrawPass& painted, Rect where, Color color) {
  const Vec2 size{float(painted.width), float(painted.height)};
  // Clips, masks or a tint would have to be worked into every vertex, which copying does not do.
  const bool is_changed = !inside_.empty() || !masks_.empty() || Shade(color) != DrawColor{};
  if (is_changed || painted.background.a > 0 || pixels_ != Rect{0, 0, size.x, size.y}) return false;
  const Quad at = PixelQuad(where);
  constexpr float NEAR = 1 / 64.f;
  // The fourth corner needs no test, since three corners fix the fourth under an affine mapping.
  if (at[0].Length() > NEAR || (at[1] - Vec2{size.x, 0}).Length() > NEAR || (at[2] - size).Length() > NEAR)
    return false;
  const DrawList& list = painted.list;
  // Offsets are shifted while list_ still has its old sizes, so this must come before the inserts.
  // The indices themselves stay unchanged, because they count from the first vertex of their
  // batch.
  for (DrawList::Batch batch : list.batches) {
    batch.first_vertex += int(list_.vertices.size());
    batch.first_index += int(list_.indices.size());
    list_.batches.push_back(batch);
  }
  list_.vertices.insert(list_.vertices.end(), list.vertices.begin(), list.vertices.end());
  list_.indices.insert(list_.indices.end(), list.indices.begin(), list.indices.end());
  return true;
}

void Painter::DrawPolygon(const Texture& texture, std::span<const DrawVertex> corners) {
  float left = corners[0].x, right = left, top = corners[0].y, bottom = top;
  for (const DrawVertex& corner : corners) {
    left = std::min(left, corner.x);
    right = std::max(right, corner.x);
    top = std::min(top, corner.y);
    bottom = std::max(bottom, corner.y);
  }
  // Written as a negation so that a NaN in the first corner, which fails the comparisons, also
  // drops the polygon.
  if (!(right > pixels_.x && left < pixels_.Right() && bottom > pixels_.y && top < pixels_.Top())) return;
  if (inside_.empty() && masks_.empty()) return Emit(texture, corners);
  Polygon polygon;
  std::copy(corners.begin(), corners.end(), polygon.corners.begin());
  polygon.count = int(corners.size());
  // Each clip cuts what the ones before it left, so only the part common to all goes on.
  for (const Quad& clip : inside_) {
    polygon = Cut(polygon, clip).inside;
    if (polygon.count == 0) return;
  }
  EmitMasked(texture, polygon, 0);
}

// Parts that the first masks have not decided about yet meet the next one.
void Painter::EmitMasked(const Texture& texture, const Polygon& polygon, std::size_t mask) {
  // A polygon that gets here lies outside every mask, or there are none. It is drawn unless only
  // the insides are to show.
  if (mask == masks_.size()) {
    if (masks_.empty() || !shows_inside_masks_) Emit(texture, polygon.All());
    return;
  }
  const Pieces pieces = Cut(polygon, masks_[mask]);
  // The inside is drawn at once and not handed to later masks, so masks that overlap do not paint
  // it twice.
  if (shows_inside_masks_ && pieces.inside.count > 0) Emit(texture, pieces.inside.All());
  for (const Polygon& outside : pieces.outside)
    if (outside.count > 0) EmitMasked(texture, outside, mask + 1);
}

// `Cut` goes along one side of the clip after the other: what lies beyond a side is outside, the rest goes on to the
// next.
Painter::Pieces Painter::Cut(const Polygon& polygon, const Quad& clip) {
  Pieces pieces{polygon, {}};
  for (std::size_t side = 0; side < 4 && pieces.inside.count > 0; ++side) {
    const Vec2 from = clip[side], along = clip[(side + 1) % 4] - from;
    const Polygon rest = pieces.inside;
    Polygon &inside = pieces.inside, &outside = pieces.outside[side];
    inside.count = 0;
    // Positive on the inner side, thanks to Ordered. It is the distance times the length of the
    // side, which is enough for the sign and for the ratio below.
    const auto height = [&](const DrawVertex& v) { return CrossOf(along, Vec2{v.x, v.y} - from); };
    bool any_beyond = false;
    for (int i = 0; i < rest.count; ++i) {
      const DrawVertex &a = rest.corners[std::size_t(i)], &b = rest.corners[std::size_t((i + 1) % rest.count)];
      const float ha = height(a), hb = height(b);
      // A corner exactly on the line belongs to both parts, so that they share the edge without a
      // gap.
      if (ha >= 0) inside.Add(a);
      if (ha <= 0) outside.Add(a);
      any_beyond = any_beyond || ha < 0;
      if ((ha > 0 && hb < 0) || (ha < 0 && hb > 0)) {
        // Heights of 30 and -10 put the crossing at 30 / 40, three quarters of the way from a to
        // b.
        const DrawVertex crossing = Between(a, b, ha / (ha - hb));
        inside.Add(crossing);
        outside.Add(crossing);
      }
    }
    // Without this, corners that merely touch the line could be kept as a flat outside piece.
    if (!any_beyond) outside.count = 0;
    if (inside.count < 3) inside.count = 0;
    if (outside.count < 3) outside.count = 0;
  }
  return pieces;
}

void Painter::Polygon::Add(const DrawVertex& corner) {
  // Corners beyond the array's 16 are ignored, so that nothing is written past its end.
  if (count < int(corners.size())) corners[std::size_t(count++)] = corner;
}

// Only the last batch can be extended, which keeps the order of drawing. The batch holds the
// texture's address, so the texture must outlive the list's use.
void Painter::Emit(const Texture& texture, std::span<const DrawVertex> corners) {
  if (list_.batches.empty() || list_.batches.back().texture != &texture)
    list_.batches.push_back({&texture, int(list_.vertices.size()), 0, int(list_.indices.size()), 0});
  DrawList::Batch& batch = list_.batches.back();
  const int first = batch.vertex_count;
  list_.vertices.insert(list_.vertices.end(), corners.begin(), corners.end());
  // A fan from the first corner, which needs a convex polygon: four corners give 0, 1, 2 and 0, 2,
  // 3, counted from the start of the batch.
  for (int i = 2; i < int(corners.size()); ++i)
    list_.indices.insert(list_.indices.end(), {first, first + i - 1, first + i});
  batch.vertex_count += int(corners.size());
  batch.index_count = int(list_.indices.size()) - batch.first_index;
}

// Replaces the earlier masks; an empty span ends masking.
void Painter::SetMasks(std::span<const Quad> pixels, bool shows_inside) {
  masks_.clear();
  for (const Quad& quad : pixels) masks_.push_back(Ordered(quad));
  shows_inside_masks_ = shows_inside;
}

// Ordered puts the inside on the same hand of every side, also if the quad is mirrored.
Quad Painter::Ordered(Quad quad) {
  // Swapping the second and fourth corners reverses the turn and keeps the first. One turn is
  // enough to tell the direction of a convex quad.
  if (CrossOf(quad[1] - quad[0], quad[2] - quad[1]) < 0) std::swap(quad[1], quad[3]);
  return quad;
}

}  // namespace engine

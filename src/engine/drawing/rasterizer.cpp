/*
 * Draws shapes in their given order, each over the ones before. A shape without a texture is
 * filled with one pixel value; a textured one goes to ShapePainter, which picks whole boxes, rows
 * of one tint or rows shaded pixel by pixel. These end in copying, filling or sampling a row,
 * where Over blends two pixels at a time with colours already multiplied by alpha. How a row is
 * drawn depends on the shape and not on the part asked for, so parts drawn separately fit
 * together.
 */
#include "engine/drawing/rasterizer.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstring>

#include "engine/drawing/texture.h"

// The compiler makes two versions of each function that is marked so, and the program picks the faster one that the
// processor can run. It picks while it is still being loaded, when what fuzzers add to each function doesn't work yet.
#if defined(__x86_64__) && defined(__linux__) && !defined(HOUSE_FUZZ)
#define FOR_NEWER_PROCESSORS __attribute__((target_clones("arch=x86-64-v3", "default")))
#else
#define FOR_NEWER_PROCESSORS
#endif

namespace engine {
namespace {

// Pair holds two pixels, their channels spread to 16 bits each. The compiler turns these types into the processor's
// vector operations.
using Bytes = std::uint8_t __attribute__((vector_size(8)));
using Pair = std::uint16_t __attribute__((vector_size(16)));

// On a little-endian processor the lanes are blue, green, red, alpha, twice over, so alpha is in
// lanes 3 and 7.
Pair Spread(std::uint64_t two) {
  return __builtin_convertvector(std::bit_cast<Bytes>(two), Pair);
}

Pair Load(const std::uint32_t* two) {
  std::uint64_t pixels;
  std::memcpy(&pixels, two, sizeof pixels);
  return Spread(pixels);
}

Pair Load(std::uint32_t first, std::uint32_t second) {
  const std::uint32_t two[] = {first, second};
  return Load(two);
}

// Each lane must be 255 at most, since the conversion keeps only its low byte.
void Store(Pair pair, std::uint32_t* two) {
  const Bytes bytes = __builtin_convertvector(pair, Bytes);
  std::memcpy(two, &bytes, sizeof bytes);
}

// Rounds to the nearest without a division, for products up to 255 * 255, where the sums still fit
// 16 bits. 255 * 128 = 32640 becomes 32768, then 32896, and gives 128.
Pair DividedBy255(Pair product) {
  product += 128;
  return (product + (product >> 8)) >> 8;
}

// What is below shows through by 255 minus the source's alpha: a half-clear white of 128 over
// white gives 128 + 127 = 255. A source with colour but alpha 0 hides nothing and only adds its
// light.
Pair Over(Pair source, Pair below) {
  const Pair alpha_of_each = __builtin_shufflevector(source, source, 3, 3, 3, 3, 7, 7, 7, 7);
  const Pair clear = 255 - alpha_of_each;
  const Pair sum = source + DividedBy255(below * clear);
  return sum > 255 ? Pair{} + 255 : sum;  // added light may exceed white
}

constexpr float FIXED = 65536;
constexpr std::uint64_t OPAQUE = 0xff000000ff000000;  // the alpha of two pixels that hide what is below

// Paint is what is the same along all rows of a polygon.
struct Paint {
  const Picture& texture;
  std::int32_t du, dv;  // per pixel to the right, in 1/65536 texels
  Pair tint{};
  bool is_white = false;

  // Rows above the first or below the last repeat the outermost one, so the row next to v can be
  // asked for at the border, too.
  const std::uint32_t* Row(std::int32_t v) const {
    return texture.pixels.data() + std::size_t(std::clamp(v, 0, texture.height - 1)) * std::size_t(texture.width);
  }

  // Texels are the four around a point, which counts from the first texel's centre. Only what is inlined is made for
  // newer processors, too.
  struct Texels {
    std::uint64_t above, below;
    std::uint16_t u, v;  // the parts of the right and of the lower ones, of 256

    bool AreClear() const { return (above | below) == 0; }
  };
  [[gnu::always_inline]] Texels Around(std::int32_t u, std::int32_t v, const std::uint32_t* upper,
                                       const std::uint32_t* lower) const {
    // The low 16 bits are the fraction, of which the upper 8 are kept: 0x18000 is 1.5 texels, so x
    // is 1 and the part 128. The shift rounds down for negative points as well.
    Texels texels{.u = std::uint16_t((u >> 8) & 255), .v = std::uint16_t((v >> 8) & 255)};
    const int x = u >> 16;
    // As an unsigned number a negative x is huge, so one comparison makes sure that both x and x +
    // 1 are in the row. Otherwise each column is clamped by itself.
    if (unsigned(x) < unsigned(texture.width - 1)) {
      std::memcpy(&texels.above, upper + x, 8);
      std::memcpy(&texels.below, lower + x, 8);
    } else {
      const int left = std::clamp(x, 0, texture.width - 1), right = std::clamp(x + 1, 0, texture.width - 1);
      texels.above = upper[left] | std::uint64_t(upper[right]) << 32;
      texels.below = lower[left] | std::uint64_t(lower[right]) << 32;
    }
    return texels;
  }
  // Mix blends the texels around each of two points.
  [[gnu::always_inline]] static Pair Mix(const Texels& a, const Texels& b) {
    // Upper and lower texels are blended first. The two weights add up to 256, and 255 * 256 =
    // 65280 still fits a lane.
    const Pair columns_a = (Spread(a.above) * std::uint16_t(256 - a.v) + Spread(a.below) * a.v) >> 8;
    const Pair columns_b = (Spread(b.above) * std::uint16_t(256 - b.v) + Spread(b.below) * b.v) >> 8;
    // Now the left columns of both points share one vector and the right ones another, so a single
    // blend finishes both.
    const Pair left = __builtin_shufflevector(columns_a, columns_b, 0, 1, 2, 3, 8, 9, 10, 11);
    const Pair right = __builtin_shufflevector(columns_a, columns_b, 4, 5, 6, 7, 12, 13, 14, 15);
    constexpr std::uint64_t EACH_CHANNEL = 0x0001000100010001;
    // The multiplication copies the part into all four channels of its point.
    const Pair u = std::bit_cast<Pair>(std::array{a.u * EACH_CHANNEL, b.u * EACH_CHANNEL});
    return (left * (256 - u) + right * u) >> 8;
  }
  // The same point fills both halves, so the result suits FillRow as well as a single pixel.
  [[gnu::always_inline]] Pair Sample(std::int32_t u, std::int32_t v) const {
    const Texels texels = Around(u, v, Row(v >> 16), Row((v >> 16) + 1));
    return Mix(texels, texels);
  }
  Pair Tinted(Pair pixels) const { return is_white ? pixels : DividedBy255(pixels * tint); }
};

// Most pictures are clear or opaque over long stretches.
[[gnu::always_inline]] inline void CopyRow(const Paint& paint, const std::uint32_t* from, std::uint32_t* to,
                                           int count) {
  for (; count >= 8; count -= 8, from += 8, to += 8) {
    std::uint64_t pairs[4];
    std::memcpy(pairs, from, sizeof pairs);
    // Only pixels that are zero throughout may be skipped: one with alpha 0 and some colour still
    // adds light.
    if ((pairs[0] | pairs[1] | pairs[2] | pairs[3]) == 0) continue;
    // Opaque pixels replace what is below, but may be copied as they are only if no tint changes
    // them.
    if (paint.is_white && (pairs[0] & pairs[1] & pairs[2] & pairs[3] & OPAQUE) == OPAQUE)
      std::memcpy(to, pairs, sizeof pairs);
    else
      for (int i = 0; i < 4; ++i) Store(Over(paint.Tinted(Spread(pairs[i])), Load(to + 2 * i)), to + 2 * i);
  }
  for (; count >= 2; count -= 2, from += 2, to += 2) Store(Over(paint.Tinted(Load(from)), Load(to)), to);
  if (count == 1) {
    // The last pixel goes through a spare pair, as the one to its right may belong to another part
    // that another thread is drawing.
    std::uint32_t two[2];
    Store(Over(paint.Tinted(Load(*from, 0)), Load(*to, 0)), two);
    *to = two[0];
  }
}

// CopyBox draws the texels that begin at a column and a row, one for each pixel.
FOR_NEWER_PROCESSORS void CopyBox(const Paint& paint, int column, int row, Picture& into, const PixelBox& box) {
  for (int y = box.top; y < box.bottom; ++y, ++row)
    CopyRow(paint, paint.Row(row) + column, &into.At(box.left, y), box.Width());
}

FOR_NEWER_PROCESSORS void FillRow(Pair color, std::uint32_t* to, int count) {
  std::uint32_t two[2];
  Store(color, two);
  // An opaque colour leaves nothing of what is below, so blending would give the same pixels.
  if (color[3] == 255) {
    std::fill_n(to, count, two[0]);
    return;
  }
  for (; count >= 2; count -= 2, to += 2) Store(Over(color, Load(to)), to);
  if (count == 1) {
    Store(Over(color, Load(*to, 0)), two);
    *to = two[0];
  }
}

FOR_NEWER_PROCESSORS void SampleRow(const Paint& paint, std::int32_t u, std::int32_t v, std::uint32_t* to, int count) {
  const std::uint32_t *upper = paint.Row(v >> 16), *lower = paint.Row((v >> 16) + 1);  // for as long as it is straight
  const auto next = [&]() __attribute__((always_inline)) {
    // Along a row of constant v both texel rows stay the same and needn't be looked up for each
    // pixel.
    if (paint.dv != 0) upper = paint.Row(v >> 16), lower = paint.Row((v >> 16) + 1);
    const Paint::Texels texels = paint.Around(u, v, upper, lower);
    u += paint.du;
    v += paint.dv;
    return texels;
  };
  for (; count >= 2; count -= 2, to += 2) {
    // The points are taken before the test, so u and v move on even when the pair is skipped.
    const Paint::Texels first = next(), second = next();
    if (first.AreClear() && second.AreClear()) continue;
    Store(Over(paint.Tinted(Paint::Mix(first, second)), Load(to)), to);
  }
  if (count == 1) {
    std::uint32_t two[2];
    Store(Over(paint.Tinted(paint.Sample(u, v)), Load(*to, *to)), two);
    *to = two[0];
  }
}

struct Edge {
  float top, bottom, x, slope;

  // An Edge is the same for both polygons that share it, so that neither gap nor overlap shows.
  Edge(const DrawVertex& a, const DrawVertex& b) {
    // Ordering the ends by height gives the same numbers whichever way round a polygon runs. A
    // level edge gets slope 0 instead of a division by zero, and no row ever meets it.
    const DrawVertex &upper = a.y < b.y ? a : b, &lower = a.y < b.y ? b : a;
    top = upper.y;
    bottom = lower.y;
    x = upper.x;
    slope = bottom > top ? (lower.x - upper.x) / (bottom - top) : 0;
  }
};

// Draws one textured shape, to which it keeps a reference. The planes must be declared before the
// texel map, and that before the paint, because each is made from the one before and members are
// made in the order of their declaration.
class ShapePainter {
 public:
  ShapePainter(Picture& into, const PixelBox& part, const Shape& shape)
      : into_(into),
        part_(part),
        shape_(shape),
        planes_(shape),
        texels_(shape, planes_),
        paint_{.texture = shape.texture->Pixels(),
               .du = std::int32_t(std::lround(texels_.u.dx * FIXED)),
               .dv = std::int32_t(std::lround(texels_.v.dx * FIXED))} {}

  void Draw() {
    const DrawVertex* const* const corners = shape_.corners;
    const DrawColor a = corners[0]->color, b = corners[1]->color, c = corners[2]->color;
    const bool one_color = a == b && a == c;
    // Rows of one colour rely on this tint; shaded rows replace it for each pixel.
    SetTint(a);
    if (!one_color) {
      // The channels are kept as blue, green, red, alpha, and DrawShadedRow must read them in that
      // order.
      channels_[0] = planes_.Through(a.b, b.b, c.b);
      channels_[1] = planes_.Through(a.g, b.g, c.g);
      channels_[2] = planes_.Through(a.r, b.r, c.r);
      channels_[3] = planes_.Through(a.a, b.a, c.a);
    }
    if (one_color && IsUpright())
      DrawBox();
    else
      DrawRows(one_color);
  }

 private:
  void SetTint(DrawColor color) {
    paint_.tint = Pair{color.b, color.g, color.r, color.a, color.b, color.g, color.r, color.a};
    // A default colour counts as the tint that changes nothing, which lets Tinted skip its
    // multiplication.
    paint_.is_white = color == DrawColor{};
  }

  // The first side must be level and the second vertical, so a box turned by a quarter goes
  // through DrawRows.
  bool IsUpright() const {
    const auto& [a, b, c, d] = shape_.corners;
    return shape_.corner_count == 4 && a->y == b->y && b->x == c->x && c->y == d->y && d->x == a->x;
  }

  // DrawBox makes use of rows that are all alike.
  void DrawBox() {
    const DrawVertex &a = *shape_.corners[0], &c = *shape_.corners[2];
    // The smaller and larger coordinates make mirrored boxes work. Both ends are rounded by the
    // same function and the far one is excluded, so boxes that touch share no pixel and leave none
    // out.
    const PixelBox whole = PixelBox{FirstPixelFrom(std::min(a.x, c.x)), FirstPixelFrom(std::min(a.y, c.y)),
                                    FirstPixelFrom(std::max(a.x, c.x)), FirstPixelFrom(std::max(a.y, c.y))}
                               .Within(shape_.box);
    const PixelBox shown = whole.Within(part_);
    if (shown.IsEmpty()) return;
    // A single texel has no columns to step through; DrawRow fills with it instead.
    if (texels_.is_one_to_one && !IsOfOneTexel())
      return CopyBox(paint_, int(std::lround(texels_.u.At(shown.left, shown.top))),
                     int(std::lround(texels_.v.At(shown.left, shown.top))), into_, shown);
    // The row gets the sides of the whole box, not of the shown part, since its length decides how
    // it is drawn.
    for (int row = shown.top; row < shown.bottom; ++row) DrawRow(row, whole.left, whole.right);
  }

  void DrawRows(bool one_color) {
    const DrawVertex* const* const corners = shape_.corners;
    const int count = shape_.corner_count;
    // In a triangle the third edge leads back to the first corner, and the count keeps the fourth
    // out of the loop.
    const Edge edges[] = {{*corners[0], *corners[1]},
                          {*corners[1], *corners[2]},
                          {*corners[2], *corners[count == 4 ? 3 : 0]},
                          {*corners[count == 4 ? 3 : 0], *corners[0]}};
    const PixelBox shown = shape_.box.Within(part_);
    for (int row = shown.top; row < shown.bottom; ++row) {
      const float y = float(row) + 0.5f;
      // The limits start crossed, so a row that meets no edge comes out empty. 1e9 still fits an
      // int.
      float left = 1e9f, right = -1e9f;
      for (int i = 0; i < count; ++i) {
        const Edge& edge = edges[i];
        // The top belongs to an edge and the bottom doesn't, so a row through a corner where one
        // edge follows another meets just one of them. The span runs from the leftmost to the
        // rightmost crossing, which suits shapes without dents.
        if (y < edge.top || y >= edge.bottom) continue;
        const float x = edge.x + (y - edge.top) * edge.slope;
        left = std::min(left, x);
        right = std::max(right, x);
      }
      const int from = std::max(shape_.box.left, FirstPixelFrom(left));
      const int to = std::min(shape_.box.right, FirstPixelFrom(right));
      // The part only decides whether something is visible here; from and to keep the full span
      // for DrawRow.
      if (std::max(from, part_.left) >= std::min(to, part_.right)) continue;
      if (one_color)
        DrawRow(row, from, to);
      else
        DrawShadedRow(row, std::max(from, part_.left), std::min(to, part_.right));
    }
  }

  bool IsOfOneTexel() const { return paint_.texture.width == 1 && paint_.texture.height == 1; }

  // The whole row decides how it is drawn, so that each pixel is the same whichever part is asked for.
  void DrawRow(int row, int from, int to) {
    // For a row from 10 and a part from 64, 54 pixels are skipped, and sampling begins 54 steps
    // along, just where a row drawn from its start would be.
    const int first = std::max(from, part_.left), skipped = first - from;
    std::uint32_t* const target = &into_.At(first, row);
    const int drawn = std::min(to, part_.right) - first;
    const int count = to - from;
    if (IsOfOneTexel()) {
      const std::uint32_t texel = paint_.texture.pixels[0];
      return FillRow(paint_.Tinted(Load(texel, texel)), target, drawn);
    }
    const float u = texels_.u.At(from, row), v = texels_.v.At(from, row);
    if (texels_.is_one_to_one)
      return CopyBox(paint_, int(std::lround(u)) + skipped, int(std::lround(v)), into_,
                     {first, row, first + drawn, row + 1});
    const auto fixed_u = std::int32_t(std::lround(u * FIXED)), fixed_v = std::int32_t(std::lround(v * FIXED));
    // The test takes the full count and not what is drawn here, or neighbouring parts might choose
    // differently and show a seam.
    if (IsEven(u, v, count)) return FillRow(paint_.Tinted(paint_.Sample(fixed_u, fixed_v)), target, drawn);
    SampleRow(paint_, fixed_u + skipped * paint_.du, fixed_v + skipped * paint_.dv, target, drawn);
  }

  // Stretched pictures, like the middle of a panel, are often the same all along a row.
  bool IsEven(float u, float v, int count) const {
    const int width = paint_.texture.width;
    const float end_u = u + texels_.u.dx * float(count - 1);
    const int first = std::clamp(int(std::floor(std::min(u, end_u))), 0, width - 1);
    // One more column counts, because sampling also reads the texel to the right.
    const int last = std::clamp(int(std::floor(std::max(u, end_u))) + 1, 0, width - 1);
    // A row that moves through v can't be even. Comparing pays only for strong stretching: 3
    // columns over 100 pixels are compared, over 10 they aren't.
    if (texels_.v.dx != 0 || 4 * (last - first) > count) return false;
    const int row = int(std::floor(v));
    // The two rows may differ from each other: as v is constant, they blend to the same colour at
    // each pixel.
    for (const std::uint32_t* texels : {paint_.Row(row), paint_.Row(row + 1)})
      for (int i = first + 1; i <= last; ++i)
        if (texels[i] != texels[first]) return false;
    return true;
  }

  void DrawShadedRow(int row, int from, int to) {
    for (int column = from; column < to; ++column) {
      const auto channel = [&](int i) {
        // Adding 0.5 rounds to the nearest, and the limits catch planes that run slightly past the
        // corners' colours.
        return std::uint8_t(std::clamp(channels_[i].At(column, row) + 0.5f, 0.f, 255.f));
      };
      SetTint({channel(2), channel(1), channel(0), channel(3)});
      // A row of one pixel reuses the same choices; from and to already lie within the part, so
      // nothing is skipped.
      DrawRow(row, column, column + 1);
    }
  }

  Picture& into_;
  const PixelBox part_;
  const Shape& shape_;
  const Planes planes_;
  const TexelMap texels_;
  Paint paint_;
  Plane channels_[4];
};

}  // namespace

void Rasterize(Picture& into, const PixelBox& part, std::span<const Shape> shapes) {
  for (const Shape& shape : shapes) {
    const PixelBox shown = shape.box.Within(part);
    if (shown.IsEmpty()) continue;
    if (shape.texture) {
      ShapePainter(into, part, shape).Draw();
      continue;
    }
    // These pixels are written as they are, without blending, so even a clear value replaces what
    // was there.
    for (int row = shown.top; row < shown.bottom; ++row)
      std::fill_n(&into.At(shown.left, row), shown.right - shown.left, shape.pixel);
  }
}

}  // namespace engine

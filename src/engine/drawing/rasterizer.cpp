#include "engine/drawing/rasterizer.h"

#include <algorithm>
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

Pair Load(const std::uint32_t* two) {
  Bytes bytes;
  std::memcpy(&bytes, two, sizeof bytes);
  return __builtin_convertvector(bytes, Pair);
}

Pair Load(std::uint32_t first, std::uint32_t second) {
  const std::uint32_t two[] = {first, second};
  return Load(two);
}

void Store(Pair pair, std::uint32_t* two) {
  const Bytes bytes = __builtin_convertvector(pair, Bytes);
  std::memcpy(two, &bytes, sizeof bytes);
}

Pair DividedBy255(Pair product) {
  product += 128;
  return (product + (product >> 8)) >> 8;
}

Pair Over(Pair source, Pair below) {
  const Pair alpha_of_each = __builtin_shufflevector(source, source, 3, 3, 3, 3, 7, 7, 7, 7);
  const Pair clear = 255 - alpha_of_each;
  const Pair sum = source + DividedBy255(below * clear);
  return sum > 255 ? Pair{} + 255 : sum;  // added light may exceed white
}

constexpr float FIXED = 65536;

// Paint is what is the same along all rows of a polygon.
struct Paint {
  const Picture& texture;
  Pair tint;
  bool is_white;
  std::int32_t du, dv;  // per pixel to the right, in 1/65536 texels

  const std::uint32_t* Row(std::int32_t v) const {
    return texture.pixels.data() + std::size_t(std::clamp(v, 0, texture.height - 1)) * std::size_t(texture.width);
  }

  // Mix blends the four texels around a point that counts from the first texel's centre. Only what is inlined is made
  // for newer processors, too.
  [[gnu::always_inline]] Pair Mix(std::int32_t u, std::int32_t v) const {
    const int x = u >> 16, y = v >> 16;
    const auto fu = std::uint16_t((u >> 8) & 255), fv = std::uint16_t((v >> 8) & 255);
    const std::uint32_t *upper = Row(y), *lower = Row(y + 1);
    Pair above, below;
    if (x >= 0 && x + 1 < texture.width) {
      above = Load(upper + x);
      below = Load(lower + x);
    } else {
      const int left = std::clamp(x, 0, texture.width - 1), right = std::clamp(x + 1, 0, texture.width - 1);
      above = Load(upper[left], upper[right]);
      below = Load(lower[left], lower[right]);
    }
    const Pair column = (above * std::uint16_t(256 - fv) + below * fv) >> 8;
    const auto left_part = std::uint16_t(256 - fu);
    const Pair parts{left_part, left_part, left_part, left_part, fu, fu, fu, fu};
    return column * parts;  // still to be added up, see Sample
  }
  [[gnu::always_inline]] Pair Sample(std::int32_t u0, std::int32_t v0, std::int32_t u1, std::int32_t v1) const {
    const Pair a = Mix(u0, v0), b = Mix(u1, v1);
    const Pair lows = __builtin_shufflevector(a, b, 0, 1, 2, 3, 8, 9, 10, 11);
    const Pair highs = __builtin_shufflevector(a, b, 4, 5, 6, 7, 12, 13, 14, 15);
    return (lows + highs) >> 8;
  }
  Pair Tinted(Pair pixels) const { return is_white ? pixels : DividedBy255(pixels * tint); }
};

FOR_NEWER_PROCESSORS void CopyRow(const Paint& paint, const std::uint32_t* from, std::uint32_t* to, int count) {
  for (; count >= 2; count -= 2, from += 2, to += 2) {
    std::uint64_t two;
    std::memcpy(&two, from, sizeof two);
    if (two == 0) continue;
    if (paint.is_white && (two & 0xff000000ff000000) == 0xff000000ff000000) {
      std::memcpy(to, &two, sizeof two);
    } else {
      Store(Over(paint.Tinted(Load(from)), Load(to)), to);
    }
  }
  if (count == 1) {
    std::uint32_t two[2];
    Store(Over(paint.Tinted(Load(*from, 0)), Load(*to, 0)), two);
    *to = two[0];
  }
}

FOR_NEWER_PROCESSORS void FillRow(Pair color, bool is_opaque, std::uint32_t* to, int count) {
  std::uint32_t two[2];
  Store(color, two);
  if (is_opaque) {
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
  for (; count >= 2; count -= 2, to += 2) {
    const Pair pixels = paint.Sample(u, v, u + paint.du, v + paint.dv);
    Store(Over(paint.Tinted(pixels), Load(to)), to);
    u += 2 * paint.du;
    v += 2 * paint.dv;
  }
  if (count == 1) {
    std::uint32_t two[2];
    Store(Over(paint.Tinted(paint.Sample(u, v, u, v)), Load(*to, *to)), two);
    *to = two[0];
  }
}

struct Edge {
  float top, bottom, x, slope;

  // An Edge is the same for both polygons that share it, so that neither gap nor overlap shows.
  Edge(const DrawVertex& a, const DrawVertex& b) {
    const DrawVertex &upper = a.y < b.y ? a : b, &lower = a.y < b.y ? b : a;
    top = upper.y;
    bottom = lower.y;
    x = upper.x;
    slope = bottom > top ? (lower.x - upper.x) / (bottom - top) : 0;
  }
};

class ShapePainter {
 public:
  ShapePainter(Picture& into, const PixelBox& part, const Shape& shape)
      : into_(into),
        part_(part),
        shape_(shape),
        texture_(shape.texture->Pixels()),
        planes_(shape),
        texels_(shape, planes_) {}

  void Draw() {
    const DrawVertex* const* const corners = shape_.corners;
    const int count = shape_.corner_count;
    const DrawColor a = corners[0]->color, b = corners[1]->color, c = corners[2]->color;
    const bool one_color = a == b && a == c;
    SetTint(a);
    if (!one_color) {
      channels_[0] = planes_.Through(a.b, b.b, c.b);
      channels_[1] = planes_.Through(a.g, b.g, c.g);
      channels_[2] = planes_.Through(a.r, b.r, c.r);
      channels_[3] = planes_.Through(a.a, b.a, c.a);
    }

    const Edge edges[] = {{*corners[0], *corners[1]},
                          {*corners[1], *corners[2]},
                          {*corners[2], *corners[count == 4 ? 3 : 0]},
                          {*corners[count == 4 ? 3 : 0], *corners[0]}};
    const PixelBox shown = shape_.box.Within(part_);
    for (int row = shown.top; row < shown.bottom; ++row) {
      const float y = float(row) + 0.5f;
      float left = 1e9f, right = -1e9f;
      for (int i = 0; i < count; ++i) {
        const Edge& edge = edges[i];
        if (y < edge.top || y >= edge.bottom) continue;
        const float x = edge.x + (y - edge.top) * edge.slope;
        left = std::min(left, x);
        right = std::max(right, x);
      }
      const int from = std::max(shape_.box.left, FirstPixelFrom(left));
      const int to = std::min(shape_.box.right, FirstPixelFrom(right));
      if (std::max(from, part_.left) >= std::min(to, part_.right)) continue;
      if (one_color)
        DrawRow(row, from, to);
      else
        DrawShadedRow(row, std::max(from, part_.left), std::min(to, part_.right));
    }
  }

 private:
  void SetTint(DrawColor color) {
    tint_ = Pair{color.b, color.g, color.r, color.a, color.b, color.g, color.r, color.a};
    is_white_ = color == DrawColor{};
  }

  // The whole row decides how it is drawn, so that each pixel is the same whichever part is asked for.
  void DrawRow(int row, int from, int to) {
    const int first = std::max(from, part_.left), skipped = first - from;
    std::uint32_t* const target = &into_.At(first, row);
    const int drawn = std::min(to, part_.right) - first;
    const int count = to - from;
    if (texture_.width == 1 && texture_.height == 1) {
      const Pair texel = Load(texture_.pixels[0], texture_.pixels[0]);
      const Pair color = is_white_ ? texel : DividedBy255(texel * tint_);
      return FillRow(color, color[3] == 255, target, drawn);
    }
    const Paint paint{texture_, tint_, is_white_, std::int32_t(std::lround(texels_.u.dx * FIXED)),
                      std::int32_t(std::lround(texels_.v.dx * FIXED))};
    const float u = texels_.u.At(from, row), v = texels_.v.At(from, row);
    if (texels_.is_one_to_one)
      return CopyRow(paint, paint.Row(int(std::lround(v))) + std::lround(u) + skipped, target, drawn);
    const auto fixed_u = std::int32_t(std::lround(u * FIXED)), fixed_v = std::int32_t(std::lround(v * FIXED));
    if (IsEven(paint, u, v, count)) {
      const Pair color = paint.Tinted(paint.Sample(fixed_u, fixed_v, fixed_u, fixed_v));
      return FillRow(color, color[3] == 255, target, drawn);
    }
    SampleRow(paint, fixed_u + skipped * paint.du, fixed_v + skipped * paint.dv, target, drawn);
  }

  // Stretched pictures, like the middle of a panel, are often the same all along a row.
  bool IsEven(const Paint& paint, float u, float v, int count) const {
    const float end_u = u + texels_.u.dx * float(count - 1);
    const int first = std::clamp(int(std::floor(std::min(u, end_u))), 0, texture_.width - 1);
    const int last = std::clamp(int(std::floor(std::max(u, end_u))) + 1, 0, texture_.width - 1);
    if (texels_.v.dx != 0 || 4 * (last - first) > count) return false;
    const int row = int(std::floor(v));
    for (const std::uint32_t* texels : {paint.Row(row), paint.Row(row + 1)})
      for (int i = first + 1; i <= last; ++i)
        if (texels[i] != texels[first]) return false;
    return true;
  }

  void DrawShadedRow(int row, int from, int to) {
    for (int column = from; column < to; ++column) {
      const auto channel = [&](int i) {
        return std::uint8_t(std::clamp(channels_[i].At(column, row) + 0.5f, 0.f, 255.f));
      };
      SetTint({channel(2), channel(1), channel(0), channel(3)});
      DrawRow(row, column, column + 1);
    }
  }

  Picture& into_;
  const PixelBox part_;
  const Shape& shape_;
  const Picture& texture_;
  const Planes planes_;
  const TexelMap texels_;
  Plane channels_[4];
  Pair tint_{};
  bool is_white_ = false;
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
    for (int row = shown.top; row < shown.bottom; ++row)
      std::fill_n(&into.At(shown.left, row), shown.right - shown.left, shape.pixel);
  }
}

}  // namespace engine

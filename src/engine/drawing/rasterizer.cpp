#include "engine/drawing/rasterizer.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/drawing/texture.h"

// The compiler makes two of each and the program picks the faster one that the processor can run.
#if defined(__x86_64__) && defined(__linux__) && !defined(__clang__) && !defined(__SANITIZE_ADDRESS__)
#define FOR_NEWER_PROCESSORS __attribute__((target_clones("arch=x86-64-v3", "default")))
#else
#define FOR_NEWER_PROCESSORS
#endif

namespace engine {
namespace {

// Two pixels, their channels spread to 16 bits each. The compiler turns these into the processor's vector
// operations.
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

constexpr float kFixed = 65536;

// What is the same along all rows of a polygon.
struct Paint {
  const Picture& texture;
  Pair tint;
  bool is_white;
  std::int32_t du, dv;  // per pixel to the right, in 1/65536 texels

  const std::uint32_t* Row(std::int32_t v) const {
    return texture.pixels.data() + std::size_t(std::clamp(v, 0, texture.height - 1)) * std::size_t(texture.width);
  }

  // The mixture of the four texels around a point that counts from the first texel's centre.
  Pair Mix(std::int32_t u, std::int32_t v) const {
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
  Pair Sample(std::int32_t u0, std::int32_t v0, std::int32_t u1, std::int32_t v1) const {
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

// A value that changes evenly over a polygon.
struct Plane {
  float dx = 0, dy = 0, at_origin = 0;
  float At(float x, float y) const { return at_origin + dx * x + dy * y; }
};

struct Planes {
  float x0, y0, x1, y1, x2, y2, area;

  Planes(const DrawVertex& a, const DrawVertex& b, const DrawVertex& c)
      : x0(a.x), y0(a.y), x1(b.x - a.x), y1(b.y - a.y), x2(c.x - a.x), y2(c.y - a.y), area(x1 * y2 - x2 * y1) {}
  Plane Through(float a, float b, float c) const {
    Plane plane;
    plane.dx = ((b - a) * y2 - (c - a) * y1) / area;
    plane.dy = ((c - a) * x1 - (b - a) * x2) / area;
    plane.at_origin = a - plane.dx * x0 - plane.dy * y0;
    return plane;
  }
};

struct Edge {
  float top, bottom, x, slope;

  // The same for both polygons that share it, so that neither gap nor overlap shows.
  Edge(const DrawVertex& a, const DrawVertex& b) {
    const DrawVertex &upper = a.y < b.y ? a : b, &lower = a.y < b.y ? b : a;
    top = upper.y;
    bottom = lower.y;
    x = upper.x;
    slope = bottom > top ? (lower.x - upper.x) / (bottom - top) : 0;
  }
};

struct Part {
  int left, right, top, bottom;
};

class PolygonPainter {
 public:
  PolygonPainter(Picture& into, Part part, const Picture& texture) : into_(into), part_(part), texture_(texture) {}

  // Three or four corners; of four, the last one lies where the other three say.
  void Draw(const DrawVertex* const* corners, int count) {
    const Planes planes(*corners[0], *corners[1], *corners[2]);
    if (!(std::abs(planes.area) > 1e-6f)) return;
    const float width = float(texture_.width), height = float(texture_.height);
    u_ = planes.Through(corners[0]->u * width, corners[1]->u * width, corners[2]->u * width);
    v_ = planes.Through(corners[0]->v * height, corners[1]->v * height, corners[2]->v * height);

    float top = corners[0]->y, bottom = top;
    bool one_color = true;
    for (int i = 1; i < count; ++i) {
      top = std::min(top, corners[i]->y);
      bottom = std::max(bottom, corners[i]->y);
      one_color = one_color && corners[i]->color == corners[0]->color;
    }
    SetTint(corners[0]->color);
    if (!one_color) {
      const DrawColor a = corners[0]->color, b = corners[1]->color, c = corners[2]->color;
      channels_[0] = planes.Through(a.b, b.b, c.b);
      channels_[1] = planes.Through(a.g, b.g, c.g);
      channels_[2] = planes.Through(a.r, b.r, c.r);
      channels_[3] = planes.Through(a.a, b.a, c.a);
    }

    const Edge edges[] = {{*corners[0], *corners[1]},
                          {*corners[1], *corners[2]},
                          {*corners[2], *corners[count == 4 ? 3 : 0]},
                          {*corners[count == 4 ? 3 : 0], *corners[0]}};
    const int first = std::max(part_.top, RowOf(top)), end = std::min(part_.bottom, RowOf(bottom));
    for (int row = first; row < end; ++row) {
      const float y = float(row) + 0.5f;
      float left = 1e9f, right = -1e9f;
      for (int i = 0; i < count; ++i) {
        const Edge& edge = edges[i];
        if (y < edge.top || y >= edge.bottom) continue;
        const float x = edge.x + (y - edge.top) * edge.slope;
        left = std::min(left, x);
        right = std::max(right, x);
      }
      const int from = std::max(part_.left, RowOf(left)), to = std::min(part_.right, RowOf(right));
      if (from >= to) continue;
      if (one_color)
        DrawRow(row, from, to);
      else
        DrawShadedRow(row, from, to);
    }
  }

 private:
  // The first row or column whose centre is not before a position.
  static int RowOf(float at) { return int(std::ceil(std::clamp(at, -1e6f, 1e6f) - 0.5f)); }

  void SetTint(DrawColor color) {
    tint_ = Pair{color.b, color.g, color.r, color.a, color.b, color.g, color.r, color.a};
    is_white_ = color == DrawColor{};
  }

  void DrawRow(int row, int from, int to) {
    std::uint32_t* target = &into_.At(from, row);
    const int count = to - from;
    if (texture_.width == 1 && texture_.height == 1) {
      const Pair texel = Load(texture_.pixels[0], texture_.pixels[0]);
      const Pair color = is_white_ ? texel : DividedBy255(texel * tint_);
      return FillRow(color, color[3] == 255, target, count);
    }
    const float x = float(from) + 0.5f, y = float(row) + 0.5f;
    const Paint paint{texture_, tint_, is_white_, std::int32_t(std::lround(u_.dx * kFixed)),
                      std::int32_t(std::lround(v_.dx * kFixed))};
    const float u = u_.At(x, y) - 0.5f, v = v_.At(x, y) - 0.5f;
    if (IsOneToOne(u, v, count)) return CopyRow(paint, paint.Row(int(std::lround(v))) + std::lround(u), target, count);
    if (IsEven(paint, u, v, count)) {
      const auto fixed_u = std::int32_t(std::lround(u * kFixed)), fixed_v = std::int32_t(std::lround(v * kFixed));
      const Pair color = paint.Tinted(paint.Sample(fixed_u, fixed_v, fixed_u, fixed_v));
      return FillRow(color, color[3] == 255, target, count);
    }
    SampleRow(paint, std::int32_t(std::lround(u * kFixed)), std::int32_t(std::lround(v * kFixed)), target, count);
  }

  // Stretched pictures, like the middle of a panel, are often the same all along a row.
  bool IsEven(const Paint& paint, float u, float v, int count) const {
    const float end_u = u + u_.dx * float(count - 1);
    const int first = std::clamp(int(std::floor(std::min(u, end_u))), 0, texture_.width - 1);
    const int last = std::clamp(int(std::floor(std::max(u, end_u))) + 1, 0, texture_.width - 1);
    if (v_.dx != 0 || 4 * (last - first) > count) return false;
    const int row = int(std::floor(v));
    for (const std::uint32_t* texels : {paint.Row(row), paint.Row(row + 1)})
      for (int i = first + 1; i <= last; ++i)
        if (texels[i] != texels[first]) return false;
    return true;
  }

  // Whether each pixel shows one texel, so that nothing needs mixing.
  bool IsOneToOne(float u, float v, int count) const {
    constexpr float kNear = 1 / 64.f;
    const float end_u = u + u_.dx * float(count - 1), end_v = v + v_.dx * float(count - 1);
    const float first = std::round(u);
    return std::abs(u - first) < kNear && std::abs(end_u - first - float(count - 1)) < kNear &&
           std::abs(v - std::round(v)) < kNear && std::abs(end_v - v) < kNear && first >= 0 &&
           int(first) + count <= texture_.width;
  }

  void DrawShadedRow(int row, int from, int to) {
    const float y = float(row) + 0.5f;
    for (int column = from; column < to; ++column) {
      const float x = float(column) + 0.5f;
      const auto channel = [&](int i) { return std::uint8_t(std::clamp(channels_[i].At(x, y) + 0.5f, 0.f, 255.f)); };
      SetTint({channel(2), channel(1), channel(0), channel(3)});
      DrawRow(row, column, column + 1);
    }
  }

  Picture& into_;
  Part part_;
  const Picture& texture_;
  Plane u_, v_, channels_[4];
  Pair tint_{};
  bool is_white_ = false;
};

// Whether two triangles (a b c)(a c d) are one parallelogram of one colour, which is drawn in one go.
bool IsOnePiece(const DrawVertex& a, const DrawVertex& b, const DrawVertex& c, const DrawVertex& d) {
  const auto near = [](float p, float q, float tolerance) { return std::abs(p - q) <= tolerance; };
  return near(a.x + c.x, b.x + d.x, 0.01f) && near(a.y + c.y, b.y + d.y, 0.01f) && near(a.u + c.u, b.u + d.u, 1e-5f) &&
         near(a.v + c.v, b.v + d.v, 1e-5f) && a.color == b.color && a.color == c.color && a.color == d.color;
}

}  // namespace

void Rasterize(Picture& into, const DrawTarget& target, const DrawList& list, int first_row, int end_row) {
  const Part part{std::max(0, target.x), std::min(into.width, target.x + target.width),
                  std::max({0, target.y, first_row}), std::min({into.height, target.y + target.height, end_row})};
  if (part.left >= part.right || part.top >= part.bottom) return;
  if (target.clears) {
    const auto byte = [](float v) { return std::uint32_t(std::lround(Clamp01(v) * 255)); };
    const Color& c = target.background;
    const std::uint32_t pixel = byte(c.a) << 24 | byte(c.r * c.a) << 16 | byte(c.g * c.a) << 8 | byte(c.b * c.a);
    for (int row = part.top; row < part.bottom; ++row)
      std::fill_n(&into.At(part.left, row), part.right - part.left, pixel);
  }
  for (const DrawList::Batch& batch : list.batches) {
    PolygonPainter painter(into, part, batch.texture->Pixels());
    const DrawVertex* const vertices = list.vertices.data() + batch.first_vertex;
    const int* index = list.indices.data() + batch.first_index;
    const int* const end = index + batch.index_count;
    while (index < end) {
      const DrawVertex* corners[4] = {vertices + index[0], vertices + index[1], vertices + index[2], nullptr};
      if (index + 6 <= end && index[3] == index[0] && index[4] == index[2]) {
        corners[3] = vertices + index[5];
        if (IsOnePiece(*corners[0], *corners[1], *corners[2], *corners[3])) {
          painter.Draw(corners, 4);
          index += 6;
          continue;
        }
      }
      painter.Draw(corners, 3);
      index += 3;
    }
  }
}

}  // namespace engine

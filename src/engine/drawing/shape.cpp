/*
 * Turns the triangles of a draw pass into shapes, each with the box of pixels to visit, and gives
 * the arithmetic to fill them. AppendShapes joins pairs of triangles where it can and drops what
 * is too thin or out of sight. Planes spreads a value known at three corners over the pixels, and
 * TexelMap does so with texture coordinates. The pass's vertices must stay in place while its
 * shapes are in use.
 */
#include "engine/drawing/shape.h"

#include <cmath>

#include "engine/drawing/texture.h"

namespace engine {
namespace {

// Colours are multiplied by alpha and packed alpha, red, green, blue from the top byte down: white
// at alpha 0.5 becomes 0x80808080.
Shape Cleared(const PixelBox& box, const Color& color) {
  const auto byte = [](float v) { return std::uint32_t(std::lround(Clamp01(v) * 255)); };
  const Color& c = color;
  Shape shape;
  shape.box = box;
  shape.pixel = byte(c.a) << 24 | byte(c.r * c.a) << 16 | byte(c.g * c.a) << 8 | byte(c.b * c.a);
  return shape;
}

// IsOnePiece tells whether two triangles (a b c)(a c d) are one parallelogram of one colour, which is drawn in one go.
bool IsOnePiece(const DrawVertex& a, const DrawVertex& b, const DrawVertex& c, const DrawVertex& d) {
  // The diagonals of a parallelogram share their middle, so a + c must equal b + d, in place and
  // on the texture.
  const auto near = [](float p, float q, float tolerance) { return std::abs(p - q) <= tolerance; };
  return near(a.x + c.x, b.x + d.x, 0.01f) && near(a.y + c.y, b.y + d.y, 0.01f) && near(a.u + c.u, b.u + d.u, 1e-5f) &&
         near(a.v + c.v, b.v + d.v, 1e-5f) && a.color == b.color && a.color == c.color && a.color == d.color;
}

PixelBox BoxAround(const Shape& shape) {
  float left = shape.corners[0]->x, right = left, top = shape.corners[0]->y, bottom = top;
  for (int i = 1; i < shape.corner_count; ++i) {
    const DrawVertex& corner = *shape.corners[i];
    left = std::min(left, corner.x);
    right = std::max(right, corner.x);
    top = std::min(top, corner.y);
    bottom = std::max(bottom, corner.y);
  }
  // The margin keeps pixels whose centre lies on an edge: from 2.5 to 4.5 the columns 2, 3 and 4
  // are in, and right is 5.
  constexpr float ROUNDING = 0.01f;
  return {FirstPixelFrom(left - ROUNDING), FirstPixelFrom(top - ROUNDING), FirstPixelFrom(right + ROUNDING),
          FirstPixelFrom(bottom + ROUNDING)};
}

}  // namespace

void AppendShapes(const DrawPass& pass, int width, int height, std::vector<Shape>& shapes) {
  const PixelBox whole =
      PixelBox{pass.x, pass.y, pass.x + pass.width, pass.y + pass.height}.Within({0, 0, width, height});
  if (pass.clears && !whole.IsEmpty()) {
    if (whole.Width() == width && whole.Height() == height) shapes.clear();  // nothing is seen of what lies below
    shapes.push_back(Cleared(whole, pass.background));
  }
  Shape shape;
  for (const DrawList::Batch& batch : pass.list.batches) {
    if (batch.texture->IsClear()) continue;
    shape.texture = batch.texture;
    const DrawVertex* const vertices = pass.list.vertices.data() + batch.first_vertex;
    const int* index = pass.list.indices.data() + batch.first_index;
    const int* const end = index + batch.index_count;
    // The step depends on what the body found: 3 indices after a triangle, 6 after a
    // parallelogram, also when the body ends early.
    for (; index < end; index += 3 * (shape.corner_count - 2)) {
      shape.corner_count = 3;
      for (int i = 0; i < 3; ++i) shape.corners[i] = vertices + index[i];
      // Only indices in the order 0 1 2, 0 2 3 are joined.
      if (index + 6 <= end && index[3] == index[0] && index[4] == index[2]) {
        shape.corners[3] = vertices + index[5];
        if (IsOnePiece(*shape.corners[0], *shape.corners[1], *shape.corners[2], *shape.corners[3]))
          shape.corner_count = 4;
      }
      if (Planes(shape).AreSteep()) continue;
      shape.box = BoxAround(shape).Within(whole);
      if (!shape.box.IsEmpty()) shapes.push_back(shape);
    }
  }
}

int FirstPixelFrom(float position) {
  // The clamp keeps the value within what an int can hold. Position 2.5 gives 2, the pixel centred
  // there, and 2.6 gives 3.
  return int(std::ceil(std::clamp(position, -1e6f, 1e6f) - 0.5f));
}

Planes::Planes(const Shape& shape)
    : x0_(shape.corners[0]->x),
      y0_(shape.corners[0]->y),
      x1_(shape.corners[1]->x - x0_),
      y1_(shape.corners[1]->y - y0_),
      x2_(shape.corners[2]->x - x0_),
      y2_(shape.corners[2]->y - y0_),
      area_(x1_ * y2_ - x2_ * y1_) {}

bool Planes::AreSteep() const {
  // Written as a negation so that an area that is not a number counts as steep too.
  return !(std::abs(area_) > 1e-6f);
}

// Divides by the area, so ask AreSteep first. The half pixels make at_origin the value at the
// centre of pixel 0, 0.
Plane Planes::Through(float a, float b, float c) const {
  Plane plane;
  plane.dx = ((b - a) * y2_ - (c - a) * y1_) / area_;
  plane.dy = ((c - a) * x1_ - (b - a) * x2_) / area_;
  plane.at_origin = a - plane.dx * (x0_ - 0.5f) - plane.dy * (y0_ - 0.5f);
  return plane;
}

TexelMap::TexelMap(const Shape& shape, const Planes& planes) {
  const DrawVertex &a = *shape.corners[0], &b = *shape.corners[1], &c = *shape.corners[2];
  const int width = shape.texture->Width(), height = shape.texture->Height();
  const auto along = [&](const DrawVertex& corner) { return corner.u * float(width) - 0.5f; };
  const auto down = [&](const DrawVertex& corner) { return corner.v * float(height) - 0.5f; };
  u = planes.Through(along(a), along(b), along(c));
  v = planes.Through(down(a), down(b), down(c));

  const PixelBox& box = shape.box;
  const int right = box.right - 1, bottom = box.bottom - 1;
  const int to_u = int(std::lround(u.At(box.left, box.top))) - box.left;
  const int to_v = int(std::lround(v.At(box.left, box.top))) - box.top;
  const auto is_near = [&](int x, int y) {
    constexpr float NEAR = 1 / 64.f;
    return std::abs(u.At(x, y) - float(x + to_u)) < NEAR && std::abs(v.At(x, y) - float(y + to_v)) < NEAR;
  };
  // Both planes are even, so the error is largest at a corner of the box, and four checks stand
  // for all its pixels.
  is_one_to_one = is_near(box.left, box.top) && is_near(right, box.top) && is_near(box.left, bottom) &&
                  is_near(right, bottom) && box.left + to_u >= 0 && box.right + to_u <= width;
}

}  // namespace engine

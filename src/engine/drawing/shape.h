// Shape is one piece of a picture, ready to be drawn into memory: a triangle, a parallelogram, or a box that is
// cleared.
#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "engine/drawing/draw_list.h"

namespace engine {

// PixelBox counts pixels from the top left. The right column and the bottom row are the first ones outside.
struct PixelBox {
  int left = 0, top = 0, right = 0, bottom = 0;

  int Width() const { return right - left; }
  int Height() const { return bottom - top; }
  bool IsEmpty() const { return left >= right || top >= bottom; }
  PixelBox Within(const PixelBox& o) const {
    return {std::max(left, o.left), std::max(top, o.top), std::min(right, o.right), std::min(bottom, o.bottom)};
  }
};

struct Shape {
  PixelBox box;                      // of all pixels that it may touch
  const Texture* texture = nullptr;  // none: the box takes on the pixel, whatever was there
  std::uint32_t pixel = 0;
  int corner_count = 0;
  const DrawVertex* corners[4] = {};  // of four, the last one lies where the other three say
};

// AppendShapes appends what a pass draws into a picture of that size. The shapes point into the pass.
void AppendShapes(const DrawPass& pass, int width, int height, std::vector<Shape>& shapes);

// FirstPixelFrom gives the first row or column whose centre is not before a position.
int FirstPixelFrom(float position);

// Plane is a value that changes evenly over a shape, for the centre of each pixel.
struct Plane {
  float dx = 0, dy = 0, at_origin = 0;
  float At(int x, int y) const { return at_origin + dx * float(x) + dy * float(y); }
};

// Planes spans planes over the first three corners of a shape.
class Planes {
 public:
  explicit Planes(const Shape& shape);
  bool AreSteep() const;  // the shape is so thin that nothing of it is seen
  Plane Through(float a, float b, float c) const;

 private:
  float x0_, y0_, x1_, y1_, x2_, y2_, area_;
};

// TexelMap tells where on its texture the pixels of a shape lie, in texels from the first one's centre.
struct TexelMap {
  TexelMap(const Shape& shape, const Planes& planes);

  Plane u, v;
  bool is_one_to_one;  // each pixel shows one texel, and none is a mixture
};

}  // namespace engine

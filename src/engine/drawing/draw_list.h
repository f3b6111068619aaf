// DrawList is everything that one camera draws, as textured triangles in their final order. Points are pixels
// from the top left, colours are multiplied by alpha, and the blending is always "picture over what is
// there"; a colour with alpha 0 therefore adds light.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/math.h"

namespace engine {

class Texture;

struct DrawColor {
  std::uint8_t r = 255, g = 255, b = 255, a = 255;
  constexpr bool operator==(const DrawColor&) const = default;
};

struct DrawVertex {
  float x, y;
  DrawColor color;
  float u, v;  // 0..1 of the texture, from its top left
};

struct DrawList {
  struct Batch {
    const Texture* texture;
    int first_vertex, vertex_count;
    int first_index, index_count;  // indices count from the batch's first vertex
  };

  std::vector<DrawVertex> vertices;
  std::vector<int> indices;
  std::vector<Batch> batches;

  void Clear() {
    vertices.clear();
    indices.clear();
    batches.clear();
  }
};

// DrawPass is what one camera draws into its part of a picture.
struct DrawPass {
  int x = 0, y = 0, width = 0, height = 0;  // from the top left
  bool clears = false;
  Color background;
  DrawList list;
};

}  // namespace engine

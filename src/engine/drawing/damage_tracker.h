// DamageTracker tells which parts of a picture look different from the last time, so that only these are drawn.
//
// It looks at what is drawn, not at who draws it: nobody has to announce a change. For each tile of the picture it
// keeps a number made from every shape that touches it. The same number means the same pixels.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/drawing/shape.h"
#include "engine/drawing/texture.h"

namespace engine {

// A DamageTracker of a texture that is drawn into goes with the texture: what shows that texture changes only where it
// does.
class DamageTracker final : public Texture::DeviceCopy {
 public:
  DamageTracker(int width, int height);

  // Compare takes the shapes of which the whole picture consists. It gives the boxes in which the picture looks
  // different from the last call's, row by row; they don't overlap.
  std::span<const PixelBox> Compare(std::span<const Shape> shapes);
  bool HasDamaged(const PixelBox& pixels) const;  // whether the last call's boxes touch it

 private:
  using Number = std::uint64_t;

  void Add(const Shape& shape);
  void CollectDamage();
  PixelBox TileBox(int column, int row) const;
  Number NumberOf(const PixelBox& pixels) const;

  int width_, height_, columns_, rows_;
  std::vector<Number> numbers_, next_;  // of all tiles, row by row
  std::vector<PixelBox> damage_;
};

}  // namespace engine

/*
 * Each picture is divided into square tiles, and each tile gets a number mixed from the shapes
 * that touch it, in drawing order. Compare fills next_ through Add, lets CollectDamage gather the
 * tiles whose numbers differ from those in numbers_, and then swaps the two. If a shape shows a
 * target texture that carries its own DamageTracker, the numbers of the texels shown go in as
 * well. That texture's tracker must therefore have compared its new shapes before the picture that
 * shows it is compared.
 */
#include "engine/drawing/damage_tracker.h"

#include <array>
#include <bit>
#include <cmath>
#include <optional>
#include <utility>

namespace engine {
namespace {

constexpr int TILE = 32;  // its sides in pixels

// Folds the 128 bits of a product into 64. The two constants differ, so swapping a and b gives
// another number, and the order in which shapes cover each other counts.
std::uint64_t Mixed(std::uint64_t a, std::uint64_t b) {
  const auto product = static_cast<unsigned __int128>(a ^ 0x9e3779b97f4a7c15) * (b ^ 0xe7037ed1a0b428db);
  return std::uint64_t(product) ^ std::uint64_t(product >> 64);
}

// NumberOf covers all that decides how a shape looks, but for what has been drawn into its texture.
std::uint64_t NumberOf(const Shape& shape) {
  // The bytes are read as whole 64-bit words, so the struct must have no padding. Corners that a
  // shape lacks keep their default value and add nothing random.
  struct {
    PixelBox box;
    DrawVertex corners[4]{};
    std::uint64_t source;
  } look{.box = shape.box, .source = shape.pixel};
  for (int i = 0; i < shape.corner_count; ++i) look.corners[i] = *shape.corners[i];
  if (shape.texture && !shape.texture->IsTarget()) look.source = shape.texture->Version();
  std::uint64_t number = 0;
  for (const std::uint64_t word : std::bit_cast<std::array<std::uint64_t, sizeof look / 8>>(look))
    number = Mixed(number, word);
  return number;
}

// TilesOf gives the tiles that a box touches, counted by column and row.
PixelBox TilesOf(const PixelBox& pixels) {
  // Right and bottom are exclusive: a box that ends at pixel 32 ends at tile 1, one that ends at
  // 33 at tile 2. Coordinates must not be negative, as the division rounds towards zero.
  return {pixels.left / TILE, pixels.top / TILE, (pixels.right - 1) / TILE + 1, (pixels.bottom - 1) / TILE + 1};
}

// Texel positions change linearly over the part, so its four corner pixels hold the extremes, even
// when the texture is turned or flipped.
PixelBox TexelsShownIn(const PixelBox& part, const TexelMap& texels, const Texture& texture) {
  const int right = part.right - 1, bottom = part.bottom - 1;
  const auto range = [&](const Plane& plane, int size) {
    const auto [least, most] = std::minmax({plane.At(part.left, part.top), plane.At(right, part.top),
                                            plane.At(part.left, bottom), plane.At(right, bottom)});
    constexpr float ROUNDING = 1 / 32.f;  // of all steps along a row
    // One to one, each pixel shows a single texel. Otherwise it may blend two neighbours:
    // positions from 10.5 to 20.25 need texels 10 to 21.
    const float first = texels.is_one_to_one ? std::round(least) : std::floor(least - ROUNDING);
    const float last = texels.is_one_to_one ? std::round(most) : std::floor(most + ROUNDING) + 1;
    // Positions beyond the texture count as its border texel, so the range always has at least one
    // texel.
    const auto within = [&](float texel) { return int(std::clamp(texel, 0.f, float(size - 1))); };
    return std::pair(within(first), within(last) + 1);
  };
  const auto [left, end_column] = range(texels.u, texture.Width());
  const auto [top, end_row] = range(texels.v, texture.Height());
  return {left, top, end_column, end_row};
}

}  // namespace

// Sizes are rounded up to whole tiles: 300 by 180 pixels make 10 columns and 6 rows.
DamageTracker::DamageTracker(int width, int height)
    : width_(width),
      height_(height),
      columns_((width - 1) / TILE + 1),
      rows_((height - 1) / TILE + 1),
      numbers_(std::size_t(columns_) * std::size_t(rows_)) {}

std::span<const PixelBox> DamageTracker::Compare(std::span<const Shape> shapes) {
  next_.assign(numbers_.size(), 1);  // differs from a picture that was never drawn
  for (const Shape& shape : shapes) Add(shape);
  CollectDamage();
  numbers_.swap(next_);  // the last ones stay, for HasDamaged
  return damage_;
}

// Must follow a Compare, because next_ is empty until then; afterwards it holds the numbers of the
// call before.
bool DamageTracker::HasDamaged(const PixelBox& pixels) const {
  const PixelBox tiles = TilesOf(pixels);
  for (int row = tiles.top; row < tiles.bottom; ++row)
    for (int column = tiles.left; column < tiles.right; ++column) {
      const std::size_t tile = std::size_t(row * columns_ + column);
      if (numbers_[tile] != next_[tile]) return true;
    }
  return false;
}

void DamageTracker::Add(const Shape& shape) {
  const bool may_change = shape.texture && shape.texture->IsTarget();
  const auto* const drawn = may_change ? dynamic_cast<const DamageTracker*>(shape.texture->device_copy.get()) : nullptr;
  const auto texels = drawn ? std::optional<TexelMap>(std::in_place, shape, Planes(shape)) : std::nullopt;
  const Number number = engine::NumberOf(shape);
  const PixelBox tiles = TilesOf(shape.box);
  for (int row = tiles.top; row < tiles.bottom; ++row)
    for (int column = tiles.left; column < tiles.right; ++column) {
      Number& tile = next_[std::size_t(row * columns_ + column)];
      tile = Mixed(tile, number);
      if (!drawn) continue;
      // Only the part of the tile that the shape covers counts, so changes in texels shown
      // elsewhere don't damage this tile.
      const PixelBox pixels = TileBox(column, row).Within(shape.box);
      tile = Mixed(tile, drawn->NumberOf(TexelsShownIn(pixels, *texels, *shape.texture)));
    }
}

DamageTracker::Number DamageTracker::NumberOf(const PixelBox& pixels) const {
  const PixelBox tiles = TilesOf(pixels);
  Number number = 0;
  for (int row = tiles.top; row < tiles.bottom; ++row)
    for (int column = tiles.left; column < tiles.right; ++column)
      number = Mixed(number, numbers_[std::size_t(row * columns_ + column)]);
  return number;
}

// Tiles at the right and bottom are cut to the picture: at a width of 300, column 9 goes from 288
// to 300.
PixelBox DamageTracker::TileBox(int column, int row) const {
  const int left = column * TILE, top = row * TILE;
  return PixelBox{left, top, left + TILE, top + TILE}.Within({0, 0, width_, height_});
}

void DamageTracker::CollectDamage() {
  damage_.clear();
  for (int row = 0; row < rows_; ++row)
    for (int column = 0; column < columns_; ++column) {
      const std::size_t tile = std::size_t(row * columns_ + column);
      if (numbers_[tile] == next_[tile]) continue;
      const PixelBox box = TileBox(column, row);
      // Neighbours in a row become one box: damaged columns 2, 3 and 5 give 64 to 128 and 160 to
      // 192. Rows are never joined.
      const bool goes_on = !damage_.empty() && damage_.back().top == box.top && damage_.back().right == box.left;
      if (goes_on)
        damage_.back().right = box.right;
      else
        damage_.push_back(box);
    }
}

}  // namespace engine

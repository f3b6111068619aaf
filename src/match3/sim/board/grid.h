// The board's flat grids: one entry per cell, and one per line between cells. Entries may be empty.
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/base/error.h"
#include "match3/sim/board/pos.h"
#include "match3/sim/spawning/random.h"

namespace game {

template <class T>
class M3Grid;

// Row by row, left to right, over a rectangle of the grid; skips empty entries.
template <class T>
class M3GridIterator {
 public:
  M3GridIterator(const M3Grid<T>& grid, std::int32_t start_x, std::int32_t start_y, std::int32_t width,
                 std::int32_t height)
      : grid(&grid),
        width(std::min(start_x + width, grid.Width)),
        height(std::min(start_y + height, grid.Height)),
        pos_x(start_x - 1),
        pos_y(start_y),
        start_x(start_x) {}

  bool Next() {
    while (pos_y < height) {
      if (++pos_x >= width) {
        ++pos_y;
        pos_x = start_x - 1;
        continue;
      }
      item = grid->TryAt({pos_x, pos_y});
      if (item) return true;
    }
    return false;
  }

  T* item = nullptr;

 private:
  const M3Grid<T>* grid;
  std::int32_t width, height;  // the first column and row behind the rectangle
  std::int32_t pos_x, pos_y;
  std::int32_t start_x;
};

template <class T>
class M3Grid {
 public:
  M3Grid() = default;
  M3Grid(std::int32_t w, std::int32_t h) : Width(w), Height(h) {
    if (w < 1 || h < 1 || w > MAX_SIZE || h > MAX_SIZE)
      throw Error("Grid: no grid of " + std::to_string(w) + " x " + std::to_string(h));
    arr.resize(std::size_t(w * h));
  }

  bool IsValid(M3Pos pos) const {
    return std::uint32_t(pos.x) < std::uint32_t(Width) && std::uint32_t(pos.y) < std::uint32_t(Height);
  }
  T* At(M3Pos pos) const { return arr[Index(pos)]; }
  void SetAt(M3Pos pos, T* entry) { arr[Index(pos)] = entry; }
  bool TryAt(M3Pos pos, T*& entry) const {
    entry = TryAt(pos);
    return IsValid(pos);
  }
  T* TryAt(M3Pos pos) const { return IsValid(pos) ? arr[std::size_t(pos.y * Width + pos.x)] : nullptr; }

  M3GridIterator<T> GetIterator() const { return {*this, 0, 0, Width, Height}; }
  M3GridIterator<T> GetIterator(std::int32_t x, std::int32_t y, std::int32_t width, std::int32_t height) const {
    return {*this, x, y, width, height};
  }
  M3GridIterator<T> GetIterator(const M3Rect& rect) const {
    return {*this, rect.top_left.x, rect.top_left.y, rect.width, rect.height};
  }

  std::string ToString() const {
    std::string text = "\n";
    for (std::int32_t y = 0; y < Height; ++y) {
      for (std::int32_t x = 0; x < Width; ++x) text += At({x, y}) ? At({x, y})->ToString() : "-";
      text += "\n";
    }
    return text;
  }

  static constexpr std::int32_t MAX_SIZE = 256;

  std::int32_t Width = 0, Height = 0;

 private:
  std::size_t Index(M3Pos pos) const {
    if (!IsValid(pos)) throw Error("Grid: no entry at " + pos.ToString());
    return std::size_t(pos.y * Width + pos.x);
  }

  std::vector<T*> arr;  // row by row
};

// M3GridRandIterator gives at most 100 random cells over its whole life; the same cell may come again. It draws x, then
// y.
template <class T>
class M3GridRandIterator {
 public:
  M3GridRandIterator(const M3Grid<T>& grid, M3IRandom& rand, const M3Rect& rect)
      : grid(&grid), rand(&rand), rect(rect) {}

  bool Next() {
    while (iteration < 100) {
      ++iteration;
      const std::int32_t x = rand->GetRandomRange(rect.top_left.x, rect.btm_right.x + 1);
      const std::int32_t y = rand->GetRandomRange(rect.top_left.y, rect.btm_right.y + 1);
      item = grid->TryAt({x, y});
      if (item) return true;
    }
    return false;
  }

  T* item = nullptr;

 private:
  const M3Grid<T>* grid;
  M3IRandom* rand;
  M3Rect rect;
  int iteration = 0;
};

// Random cells first, then every cell of the rectangle in order: callers stop at the first that suits them.
template <class T>
class M3GridRandAllIterator {
 public:
  M3GridRandAllIterator(const M3Grid<T>& grid, M3IRandom& rand, const M3Rect& rect)
      : rand_it(grid, rand, rect), it(grid.GetIterator(Clamped(grid, rect))) {}

  bool Next() {
    if (rand_it.Next()) {
      item = rand_it.item;
      return true;
    }
    const bool found = it.Next();
    item = it.item;
    return found;
  }

  T* item = nullptr;

 private:
  static M3Rect Clamped(const M3Grid<T>& grid, const M3Rect& rect) {
    const M3Pos top_left = {std::max(rect.top_left.x, 0), std::max(rect.top_left.y, 0)};
    const std::int32_t right = std::min(rect.btm_right.x + 1, grid.Width);
    const std::int32_t bottom = std::min(rect.btm_right.y + 1, grid.Height);
    return {top_left, std::max(right - top_left.x, 0), std::max(bottom - top_left.y, 0)};
  }

  M3GridRandIterator<T> rand_it;
  M3GridIterator<T> it;
};

// Every position of a rectangle, row by row, whether or not there is a cell.
class M3RectIterator {
 public:
  explicit M3RectIterator(const M3Rect& rect) : pos(rect.top_left.to_left()), rect(rect) {}

  bool Next() {
    if (rect.width <= 0 || rect.height <= 0) return false;
    if (++pos.x > rect.btm_right.x) pos = {rect.top_left.x, pos.y + 1};
    return pos.y <= rect.btm_right.y;
  }

  M3Pos pos;

 private:
  M3Rect rect;
};

// M3Partitions holds what stands on the lines between cells: walls and portals. A horizontal line belongs to the cell
// below it, a vertical one to the cell right of it; the last row and column have one line more.
template <class T>
class M3Partitions {
 public:
  M3Partitions() = default;
  M3Partitions(std::int32_t w, std::int32_t h) : hs(w, h + 1), vs(w + 1, h) {}

  T* At(M3Dir side, M3Pos pos) const {
    if (side == M3Dir::NONE) return nullptr;
    return Lines(PlaneOf(side)).At(LinePos(side, pos));
  }
  void SetAt(M3Dir side, M3Pos pos, T* o) {
    if (side != M3Dir::NONE) SetAt(PlaneOf(side), LinePos(side, pos), o);
  }
  void SetAt(M3Plane plane, M3Pos pos, T* o) { (plane == M3Plane::Horizontal ? hs : vs).SetAt(pos, o); }
  T* TryAt(M3Plane plane, M3Pos pos) const { return Lines(plane).TryAt(pos); }

  // The one between two neighbouring cells.
  T* GetBetween(M3Pos from, M3Pos to) const {
    if (from.x == to.x && from.y != to.y) return hs.TryAt({from.x, std::min(from.y, to.y) + 1});
    if (from.y == to.y && from.x != to.x) return vs.TryAt({std::min(from.x, to.x) + 1, from.y});
    return nullptr;
  }
  bool HasBetween(M3Pos from, M3Pos to) const { return GetBetween(from, to) != nullptr; }

  M3Grid<T> hs, vs;

 private:
  const M3Grid<T>& Lines(M3Plane plane) const { return plane == M3Plane::Horizontal ? hs : vs; }
  static M3Plane PlaneOf(M3Dir side) {
    return side == M3Dir::DOWN || side == M3Dir::UP ? M3Plane::Horizontal : M3Plane::Vertical;
  }
  static M3Pos LinePos(M3Dir side, M3Pos pos) {
    if (side == M3Dir::DOWN) return pos.to_below();
    return side == M3Dir::RIGHT ? pos.to_right() : pos;
  }
};

// The cells that a bowknot or another linked piece is tied to, in the order down, up, right, left.
class M3AdjacentIterator {
 public:
  explicit M3AdjacentIterator(const M3ConfLevelSpecifics& specifics);

  bool Next();

  M3Pos current;
  M3LinkDirection towards_current = M3LinkDirection::NONE;

 private:
  M3Pos pos;
  std::int32_t links;
  std::int32_t ptr = 16;  // the direction bit returned last
};

}  // namespace game

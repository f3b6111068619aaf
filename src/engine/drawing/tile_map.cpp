/*
 * Keeps the tiles of a layer in a hash map by cell and paints them. With each tile goes a bit mask
 * of the cells around it that are held; SetTile keeps the masks on both sides in step, so Draw
 * needs no look at other tiles. A plain set is painted as one picture, a sheet as four quarters
 * chosen from the mask. Cell sizes come from a Grid above the layer.
 */
#include "engine/drawing/tile_map.h"

#include <algorithm>

#include "engine/drawing/painter.h"
#include "engine/scene/scene_object.h"

namespace engine {

// The set is named after the last part of the path: "ground/grass" gives "grass". Without a slash,
// npos + 1 wraps to 0 and the whole path is the name.
std::shared_ptr<TileSet> TileSet::Load(std::string_view path) {
  return Make(std::string(path.substr(path.find_last_of('/') + 1)), Sprite::Load(path));
}

std::shared_ptr<TileSet> TileSet::Make(std::string name, Sprite& picture) {
  auto set = std::make_shared<TileSet>();
  set->name_ = std::move(name);
  set->picture_ = &picture;
  // A sheet has 2 x 3 square cells, so 40 x 60 is one and 76 x 76 isn't. The icon is its upper
  // left cell, in fractions with y up, and its presence is what IsSheet reports.
  const bool is_sheet = std::abs(picture.Size().y - 1.5f * picture.Size().x) < 1;
  if (is_sheet) set->icon_ = picture.Cut(set->name_, {0, 2 / 3.f, 0.5f, 1 / 3.f});
  return set;
}

// A null set clears the cell. If the cell was empty already, no mask changes and the work ends
// early.
void TileLayer::SetTile(int x, int y, std::shared_ptr<TileSet> set) {
  const bool holds = set != nullptr;
  if (holds)
    tiles_[Key(x, y)].set = std::move(set);
  else if (tiles_.erase(Key(x, y)) == 0)
    return;
  std::uint16_t own = 0;
  for (int dy = -1; dy <= 1; ++dy)
    for (int dx = -1; dx <= 1; ++dx) {
      const auto neighbour = tiles_.find(Key(x + dx, y + dy));
      if ((dx == 0 && dy == 0) || neighbour == tiles_.end()) continue;
      own |= std::uint16_t(1 << (3 * (dy + 1) + dx + 1));
      // The neighbour sees this cell from the other side. For dx = 1, dy = 0 the own bit is 5 and
      // the neighbour's is 3, the bit for dx = -1.
      const auto bit = std::uint16_t(1 << (3 * (1 - dy) + 1 - dx));
      std::uint16_t& theirs = neighbour->second.neighbours;
      theirs = holds ? theirs | bit : theirs & std::uint16_t(~bit);
    }
  // operator[] would add an entry without a set for a cleared cell, and Draw would then follow its
  // null pointer.
  if (holds) tiles_[Key(x, y)].neighbours = own;
}

TileSet* TileLayer::TileAt(int x, int y) const {
  const auto found = tiles_.find(Key(x, y));
  return found == tiles_.end() ? nullptr : found->second.set.get();
}

Vec2 TileLayer::CellSize() const {
  const Grid* grid = Owner().GetInParents<Grid>();
  return grid ? grid->cell_size : Vec2{1, 1};
}

void TileLayer::Draw(Painter& painter) {
  const Vec2 cell = CellSize();
  for (const auto& [key, tile] : tiles_) {
    // The casts to 32 bits bring back negative cells: x = -1 is kept as 0xffffffff in the upper
    // half.
    const auto x = std::int32_t(key >> 32), y = std::int32_t(key);
    const Rect where{float(x) * cell.x, float(y) * cell.y, cell.x, cell.y};
    if (tile.set->IsSheet())
      DrawQuarters(painter, tile, where);
    else
      painter.DrawPiece(tile.set->Picture(), {0, 0, 1, 1}, where, color, false, false);
  }
}

bool TileLayer::Neighbour(const Tile& tile, int dx, int dy) {
  return tile.neighbours >> (3 * (dy + 1) + dx + 1) & 1;
}

// A quarter continues towards the neighbours it touches: then it comes from the far side of the patch.
void TileLayer::DrawQuarters(Painter& painter, const Tile& tile, Rect cell) const {
  for (int right = 0; right < 2; ++right)
    for (int lower = 0; lower < 2; ++lower) {
      const int dx = right ? 1 : -1, dy = lower ? -1 : 1;
      const bool beside = Neighbour(tile, dx, 0), beyond = Neighbour(tile, 0, dy);
      // With no neighbours, the upper right quarter takes column 1, row 1, an outer corner of the
      // patch. A tile to the right turns the column to 0, so the edge runs on.
      int column = beside ? 1 - right : right, row = 1 + (beyond ? 1 - lower : lower);
      if (beside && beyond && !Neighbour(tile, dx, dy)) column = 1, row = 0;
      // Rows count from the top but y runs up: column 1, row 1, upper right gives x = 3/4, y = 1 -
      // 3/6 = 1/2.
      const Rect part{float(2 * column + right) / 4, 1 - float(2 * row + lower + 1) / 6, 1 / 4.f, 1 / 6.f};
      const Rect where{cell.x + float(right) * cell.width / 2, cell.y + float(1 - lower) * cell.height / 2,
                       cell.width / 2, cell.height / 2};
      painter.DrawPiece(tile.set->Picture(), part, where, color, right == 1, lower == 1);
    }
}

Rect TileLayer::LocalBounds() const {
  if (tiles_.empty()) return {};
  // A tile covers x to x + 1, so tiles at -1 and 2 span 4 cells. The extreme starting values give
  // way to the first tile; the return above keeps them from being subtracted.
  std::int32_t left = INT32_MAX, bottom = INT32_MAX, right = INT32_MIN, top = INT32_MIN;
  for (const auto& [key, tile] : tiles_) {
    const auto x = std::int32_t(key >> 32), y = std::int32_t(key);
    left = std::min(left, x), right = std::max(right, x + 1);
    bottom = std::min(bottom, y), top = std::max(top, y + 1);
  }
  const Vec2 cell = CellSize();
  return {float(left) * cell.x, float(bottom) * cell.y, float(right - left) * cell.x, float(top - bottom) * cell.y};
}

}  // namespace engine

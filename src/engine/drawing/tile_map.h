// Tile maps: a Grid gives the cell size, TileLayers below it hold tiles, and a TileSet picks each tile's
// picture by which neighbours hold one.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/drawing/renderer.h"
#include "engine/drawing/sprite.h"

namespace engine {

class Grid : public Component {
 public:
  static constexpr const char* NAME = "grid";

  static void Fields(auto& field) { field("cell_size", &Grid::cell_size); }

  Vec2 cell_size{1, 1};
};

// A set is a picture of one cell, or a sheet of 2 x 3 cells from which each tile takes its four quarters:
//
//    alone | inner corners      a tile by itself, which is also the set's icon; the four corners of a cross
//    -------+---------------
//     a patch of 2 x 2 tiles    outer corners, sides and middle
class TileSet final : public Object {
 public:
  // `Load` takes a path below content/art/. An absent or broken set is reported and drawn as a stand-in.
  static std::shared_ptr<TileSet> Load(std::string_view path);
  static std::shared_ptr<TileSet> Make(std::string name, Sprite& picture);

  const std::string& Name() const { return name_; }
  Sprite& DefaultSprite() const { return icon_ ? *icon_ : *picture_; }
  Sprite& Picture() const { return *picture_; }
  bool IsSheet() const { return icon_ != nullptr; }

 private:
  std::string name_;
  Ref<Sprite> picture_;
  std::unique_ptr<Sprite> icon_;
};

class TileLayer : public Renderer {
 public:
  static constexpr const char* NAME = "tile_layer";

  // Tile (0, 0) covers 0..1 of the grid's space, y up. The neighbours' pictures follow.
  void SetTile(int x, int y, std::shared_ptr<TileSet> set);
  void ClearTile(int x, int y) { SetTile(x, y, nullptr); }
  bool HasTile(int x, int y) const { return tiles_.contains(Key(x, y)); }
  TileSet* TileAt(int x, int y) const;

  void Draw(Painter& painter) override;
  Rect LocalBounds() const override;

  static void Fields(auto& field) {
    Renderer::Fields(field);
    field("color", &TileLayer::color);
  }

  Color color;

 private:
  struct Tile {
    std::shared_ptr<TileSet> set;
    std::uint16_t neighbours = 0;  // bit 3 * (dy + 1) + dx + 1, without the middle
  };
  static std::uint64_t Key(int x, int y) { return std::uint64_t(std::uint32_t(x)) << 32 | std::uint32_t(y); }
  static bool Neighbour(const Tile& tile, int dx, int dy);
  Vec2 CellSize() const;
  void DrawQuarters(Painter& painter, const Tile& tile, Rect cell) const;

  std::unordered_map<std::uint64_t, Tile> tiles_;
};

}  // namespace engine

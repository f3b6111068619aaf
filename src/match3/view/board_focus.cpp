#include "match3/view/board_focus.h"

#include "engine/drawing/sprite_mask.h"
#include "engine/drawing/tile_map.h"
#include "match3/view/ui_m3.h"

namespace game {
namespace {

const TileLayer* TutorialTiles() {
  const UIM3* board = UIM3::active;
  if (!board || !board->field || board->fields.empty()) return nullptr;
  const UIField::TilemapLink* link = board->field->FindTilemapLink(M3Tilemap::tutorial);
  return link ? link->tilemap.Get() : nullptr;
}

}  // namespace

void BoardFocus::Draw(Painter& painter) {
  std::vector<Quad> holes;
  const TileLayer* tiles = TutorialTiles();
  const auto for_each_tile = [&](const auto& visit) {
    if (!tiles) return;
    const UIField& field = *UIM3::active->field;
    for (int y = 0; y < field.height; ++y)
      for (int x = 0; x < field.width; ++x)
        if (tiles->HasTile(x, y)) visit(x, y);
  };
  for_each_tile([&](int x, int y) {
    const auto corner = [&](int dx, int dy) {
      return tiles->Owner().transform.PointToWorld(Vec3(float(x + dx), float(y + dy))).XY();
    };
    holes.push_back(painter.PixelQuad(std::array{corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0)}));
  });
  // The masks that tutorials lay over walls.
  std::vector<SpriteMask*> masks;
  if (tiles) tiles->Owner().CollectInChildren(masks, Search::ActiveOnly);
  for (const SpriteMask* mask : masks) holes.push_back(painter.PixelQuad(mask->Corners()));

  painter.SetMasks(holes, false);
  painter.Fill(Rectangle().LocalRect(), color);
  painter.SetMasks({}, false);
  for_each_tile([&](int x, int y) { Frame(painter, *tiles, x, y); });
}

// Frame draws lines on those sides of a cell where the dimmed part begins.
void BoardFocus::Frame(Painter& painter, const TileLayer& tiles, int x, int y) const {
  const auto local = [&](int at_x, int at_y) {
    const Vec3 world = tiles.Owner().transform.PointToWorld(Vec3(float(at_x), float(at_y)));
    return Owner().transform.PointToLocal(world).XY();
  };
  const Vec2 low = local(x, y), high = local(x + 1, y + 1);
  const float width = high.x - low.x, height = high.y - low.y, line = frame_width;
  if (!tiles.HasTile(x - 1, y)) painter.Fill({low.x - line, low.y - line, line, height + 2 * line}, frame_color);
  if (!tiles.HasTile(x + 1, y)) painter.Fill({high.x, low.y - line, line, height + 2 * line}, frame_color);
  if (!tiles.HasTile(x, y - 1)) painter.Fill({low.x, low.y - line, width, line}, frame_color);
  if (!tiles.HasTile(x, y + 1)) painter.Fill({low.x, high.y, width, line}, frame_color);
}

}  // namespace game

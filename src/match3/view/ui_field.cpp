#include "match3/view/ui_field.h"

#include <algorithm>

#include "assets/assets.h"
#include "match3/sim/board/kinds.h"
#include "match3/view/board_layers.h"
#include "match3/view/ui_belt.h"
#include "match3/view/ui_cell_objects.h"
#include "match3/view/ui_chip.h"
#include "match3/view/ui_m3.h"

namespace game {
namespace {

Grid& CreateGrid(const std::string& name, std::int32_t index, Vec2 cell_size) {
  auto& grid = SceneObject::Create(name + std::to_string(index)).Add<Grid>();
  grid.cell_size = cell_size;
  return grid;
}

template <class View>
void Release(std::vector<Ref<View>>& list, View& view) {
  Entity::Release(&view);
  std::erase(list, &view);
}

template <class View>
void ReleaseAll(std::vector<Ref<View>>& list) {
  while (!list.empty()) {
    Entity::Release(list.back().Get());
    list.pop_back();
  }
}

}  // namespace

Vec3 UICell::localPosition() const {
  return holder->transform.LocalPosition();
}

void UICell::Destroy() {
  if (holder) {
    if (auto* reference = holder->Get<UIField::CellReference>()) reference->cell = nullptr;
    Assets::Release(holder.Get());
  }
  holder = nullptr;
  block_gravity_vfx = false;
}

void UIField::TilemapLink::SetTile(M3Pos tile_pos, const std::shared_ptr<TileSet>& tile) const {
  if (!tilemap) return;
  if (!tile) return ClearCell(tile_pos);
  const int size = fractional ? 3 : 1;
  for (int j = 0; j < size; ++j)
    for (int i = 0; i < size; ++i)
      if (!tilemap->HasTile(tile_pos.x + i, tile_pos.y - j)) tilemap->SetTile(tile_pos.x + i, tile_pos.y - j, tile);
}

void UIField::TilemapLink::ClearCell(M3Pos tile_pos) const {
  const auto [x, y] = tile_pos;
  if (!fractional) return tilemap->ClearTile(x, y);
  // A tile on the edge stays while the neighbour beyond it still has its own.
  for (int j = 0; j < 3; ++j)
    for (int i = 0; i < 3; ++i) {
      const int tx = x + i, ty = y - j;
      const bool shared = (i == 0 && tilemap->HasTile(x - 1, ty)) || (i == 2 && tilemap->HasTile(x + 3, ty)) ||
                          (j == 0 && tilemap->HasTile(tx, y + 1)) || (j == 2 && tilemap->HasTile(tx, y - 3));
      if (!shared) tilemap->ClearTile(tx, ty);
    }
}

UIField::UIField(std::int32_t index, M3Field& m3_field, SceneObject& items_holder, int base_order, Vec3 offset)
    : m3_field(&m3_field),
      tile_grid(&CreateGrid("m3_tile_grid_", index, {1, 1})),
      tile_grid_fractional(&CreateGrid("m3_tile_grid_ext_", index, {0.5f, 0.5f})),
      width(m3_field.cells.Width),
      height(m3_field.cells.Height),
      pos_offset(offset + BoardLayers::UIM3_HUD_OFFSET) {
  CreateTilemap(M3Tilemap::background, false, BoardLayers::MATS_LAYER,
                base_order + BoardLayers::SORT_ORDER_TILEMAP_BACK_DELTA);
  CreateTilemap(M3Tilemap::mat, false, BoardLayers::MATS_LAYER,
                base_order + BoardLayers::SORT_ORDER_TILEMAP_MATS_DELTA);
  CreateTilemap(M3Tilemap::jelly, false, BoardLayers::CHIPS_LAYER, base_order + BoardLayers::SORT_ORDER_TILEMAP_JELLY);
  CreateTilemap(M3Tilemap::honey, true, BoardLayers::MATS_LAYER, base_order + BoardLayers::SORT_ORDER_TILEMAP_HONEY);
  CreateTilemap(M3Tilemap::honey_outline, true, BoardLayers::MATS_LAYER,
                base_order + BoardLayers::SORT_ORDER_TILEMAP_HONEY_OUTLINE);

  const Vec3 corner(float(-width) / 2, float(-height) / 2);
  tile_grid->Placement().SetPosition(corner + pos_offset);
  tile_grid_fractional->Placement().SetPosition(corner + Vec3(-0.25f, 0.25f) + pos_offset);
  CreateCells(items_holder);
}

void UIField::CreateTilemap(M3Tilemap type, bool fractional, SortingLayer layer, int order) {
  Grid& grid = fractional ? *tile_grid_fractional : *tile_grid;
  auto& tilemap = SceneObject::Create("m3_tilemap_" + NameOfItem(type), &grid.Owner()).Add<TileLayer>();
  tilemap.sorting_layer = layer;
  tilemap.order = order;
  TilemapLink& link = tile_map_links.emplace_back();
  link.type = type;
  link.tilemap = &tilemap;
  link.fractional = fractional;
}

void UIField::CreateCells(SceneObject& items_holder) {
  cells.resize(std::size_t(height));
  for (std::int32_t y = 0; y < height; ++y) {
    auto& row = cells[std::size_t(y)];
    row.reserve(std::size_t(width));  // references to a cell hold
    for (std::int32_t x = 0; x < width; ++x) {
      SceneObject& holder = *Assets::Request("m3/cell", {.parent = &items_holder, .world_position_stays = false});
      holder.SetLayer(RenderLayer("m3"));  // the pointer asks there alone: the world's colliders lie about as well
      holder.transform.SetLocalPosition(M3ToUIPos(float(x), float(y)));
      holder.GetOrAdd<CellReference>().cell = &row.emplace_back(holder, M3Pos(x, y));
    }
  }
}

void UIField::MakeTutorialMaskLayer() {
  CreateTilemap(M3Tilemap::tutorial, false, {}, 0);
  TilemapLink& link = tile_map_links.back();
  link.tilemap->Owner().SetLayer(RenderLayer("tutorial_mask"));
  link.rule_tile = TileSet::Load("ui/tutorial/m3_mask_tileset");
}

UIField::TilemapLink* UIField::FindTilemapLink(M3Tilemap type) {
  for (TilemapLink& link : tile_map_links)
    if (link.type == type) return &link;
  return nullptr;
}

M3Pos UIField::M3ToTilePos(M3Pos pos, const TilemapLink& link) const {
  const std::int32_t scale = link.fractional ? 2 : 1;
  return {pos.x * scale, height * scale - pos.y * scale - 1};
}

void UIField::TutorialSetTile(M3Pos pos, bool added) {
  const TilemapLink* link = FindTilemapLink(M3Tilemap::tutorial);
  if (!link) return;
  link->SetTile(M3ToTilePos(pos, *link), added ? link->rule_tile : nullptr);
}

Vec3 UIField::M3ToUIPos(float x, float y) const {
  const Vec3 corner = tile_grid->Placement().Position();
  return {corner.x + x + 0.5f, corner.y + (float(height) - y) - 0.5f};
}

Vec3 UIField::GetSyncPos(FVec2 pos, std::int32_t object_width, std::int32_t object_height) const {
  return M3ToUIPos(pos.x.ToFloat() + float(object_width - 1) / 2, pos.y.ToFloat() + float(object_height - 1) / 2);
}

Vec3 UIField::GetCameraPosition(const M3FieldZone& zone, float z) const {
  const Vec3 corner = tile_grid->Placement().Position();
  const float rows = float(height);
  if (m3_field->zones.size() < 2) return {corner.x + float(width) / 2, corner.y + rows / 2, z};
  const M3ConfLevelFieldZone& conf = *zone.conf;
  return {corner.x + float(conf.pos.x) + float(conf.width) / 2,
          corner.y + (rows - float(conf.pos.y)) - float(conf.height) / 2, z};
}

Vec2 UIField::LargestView() const {
  Vec2 largest;
  if (m3_field->zones.size() < 2)
    largest = {float(width), float(height)};
  else
    for (const auto& zone : m3_field->zones)
      largest = {std::max(largest.x, float(zone->conf->width)), std::max(largest.y, float(zone->conf->height))};
  const Vec3 corner = tile_grid->Placement().Position();
  Vec2 icons;  // of generators, beside the field or above it
  for (const Ref<UISpawner>& icon : spawners) {
    const float x = icon->Placement().Position().x - corner.x;
    (x < 0 || x > float(width) ? icons.x : icons.y) = 1;
  }
  return largest + icons;
}

// Generators of other zones have no icons: those would lie under the panels.
void UIField::ShowSpawnersOf(const M3FieldZone& zone) {
  for (const Ref<UISpawner>& icon : spawners) icon->Owner().SetActive(zone.rect.Contains(icon->generator));
}

int UIField::SortingOffset(M3Pos pos) const {
  return width + BoardLayers::SORTING_OFFSET_STEP_BY_HEIGHT * pos.y - pos.x;
}

UICell* UIField::FindCell(M3Pos pos) {
  if (!m3_field->cells.IsValid(pos)) return nullptr;
  return &cells[std::size_t(pos.y)][std::size_t(pos.x)];
}

UIChip* UIField::FindLastAliveChip(M3Pos pos) const {
  for (auto it = chips.rbegin(); it != chips.rend(); ++it) {
    UIChip* view = it->Get();
    if (view && view->m3_chip && view->m3_chip->rect().Contains(pos) && !view->IsDead() && view->m3_chip->life > 0)
      return view;
  }
  return nullptr;
}

UIBarrier* UIField::FindBarrierForGoal(M3GoalType type, std::uint32_t id) const {
  for (auto it = barriers.rbegin(); it != barriers.rend(); ++it) {
    UIBarrier* view = it->Get();
    const M3Barrier* barrier = view ? view->m3_barrier : nullptr;
    if (barrier && barrier->goal && barrier->goal->type == type && barrier->goal->id == id) return view;
  }
  return nullptr;
}

void UIField::DestroyChip(UIChip& view) {
  Release(chips, view);
}
void UIField::DestroyWall(UIWall& view) {
  Release(walls, view);
}
void UIField::DestroyBarrier(UIBarrier& view) {
  Release(barriers, view);
}
void UIField::DestroyCurtain(UICurtain& view) {
  Release(curtains, view);
}
void UIField::DestroyPortal(UIPortal& view) {
  Release(portals, view);
}
void UIField::DestroySpawner(UISpawner& view) {
  Release(spawners, view);
}
void UIField::DestroyCover(UICover& view) {
  Release(covers, view);
}
void UIField::DestroyBlocker(UIBlocker& view) {
  Release(blockers, view);
}
void UIField::DestroyBlocked(UIBlocked& view) {
  Release(blockeds, view);
}
void UIField::DestroyBelt(UIBelt& view) {
  Release(belts, view);
}

void UIField::Destroy() {
  ReleaseAll(chips);
  ReleaseAll(walls);
  ReleaseAll(curtains);
  ReleaseAll(barriers);
  ReleaseAll(portals);
  ReleaseAll(spawners);
  ReleaseAll(covers);
  ReleaseAll(blockers);
  ReleaseAll(blockeds);
  ReleaseAll(belts);
  for (auto& row : cells)
    for (UICell& cell : row) cell.Destroy();
  cells.clear();
  for (TilemapLink& link : tile_map_links)
    if (link.tilemap) link.tilemap->Owner().Destroy();
  tile_map_links.clear();
  for (Ref<Grid> grid : {tile_grid, tile_grid_fractional})
    if (grid) grid->Owner().Destroy();
}

}  // namespace game

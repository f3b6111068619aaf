// UIField shows one field of the level: its tile layers, its cells and the views of all that stands on it. It knows
// where on the screen a board position lies.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/math.h"
#include "engine/drawing/tile_map.h"
#include "engine/scene/component.h"
#include "match3/sim/board/field.h"

namespace game {

class UIBarrier;
class UIBelt;
class UIBlocked;
class UIBlocker;
class UIChip;
class UICover;
class UICurtain;
class UIPortal;
class UISpawner;
class UIWall;

class UICell {
 public:
  UICell(SceneObject& holder, M3Pos pos) : m3_pos(pos), holder(&holder) {}
  Vec3 localPosition() const;
  void Destroy();

  bool block_gravity_vfx = false;  // scripts lock the cell's gravity effect
  M3Pos m3_pos;
  Ref<SceneObject> holder;
};

class UIField {
 public:
  // CellReference stands on a cell's object, where the pointer finds it.
  class CellReference : public Component {
   public:
    UICell* cell = nullptr;
  };

  struct TilemapLink {
    // An occupied place keeps its tile; no set clears the place. On the half-cell grid a cell owns 3 x 3 tiles and
    // shares the outer ones with its neighbours.
    void SetTile(M3Pos tile_pos) const { SetTile(tile_pos, rule_tile); }
    void SetTile(M3Pos tile_pos, const std::shared_ptr<TileSet>& tile) const;
    void DeleteTile(M3Pos tile_pos) const { SetTile(tile_pos, nullptr); }

    M3Tilemap type = M3Tilemap::background;
    Ref<TileLayer> tilemap;
    std::shared_ptr<TileSet> rule_tile;  // of the last piece that was drawn
    std::string tileset;                 // its path
    bool fractional = false;             // on the half-cell grid

   private:
    void ClearCell(M3Pos tile_pos) const;
  };

  UIField(std::int32_t index, M3Field& m3_field, SceneObject& items_holder, int base_order, Vec3 offset);
  UIField(const UIField&) = delete;
  UIField& operator=(const UIField&) = delete;

  void MakeTutorialMaskLayer();
  TilemapLink* FindTilemapLink(M3Tilemap type);
  M3Pos M3ToTilePos(M3Pos pos, const TilemapLink& link) const;
  void TutorialSetTile(M3Pos pos, bool added);

  // Board rows grow downwards, the scene's y upwards.
  Vec3 M3ToUIPos(float x, float y) const;
  Vec3 GetSyncPos(FVec2 pos, std::int32_t width, std::int32_t height) const;  // the middle of an object of that size
  Vec3 GetCameraPosition(float z) const { return GetCameraPosition(*m3_field->zone, z); }
  Vec3 GetCameraPosition(const M3FieldZone& zone, float z) const;
  Vec2 LargestView() const;  // in cells, of all that the camera frames
  void ShowSpawnersOf(const M3FieldZone& zone);
  int SortingOffset(M3Pos pos) const;  // lower rows cover higher ones, and the left covers the right

  UICell* FindCell(M3Pos pos);
  UIChip* FindLastAliveChip(M3Pos pos) const;
  UIBarrier* FindBarrierForGoal(M3GoalType type, std::uint32_t id) const;

  // The Destroy functions give the views back to their pools.
  void DestroyChip(UIChip& view);
  void DestroyWall(UIWall& view);
  void DestroyBarrier(UIBarrier& view);
  void DestroyCurtain(UICurtain& view);
  void DestroyPortal(UIPortal& view);
  void DestroySpawner(UISpawner& view);
  void DestroyCover(UICover& view);
  void DestroyBlocker(UIBlocker& view);
  void DestroyBlocked(UIBlocked& view);
  void DestroyBelt(UIBelt& view);
  void Destroy();

  M3Field* m3_field;
  Ref<Grid> tile_grid, tile_grid_fractional;
  std::vector<std::vector<UICell>> cells;  // row by row
  std::int32_t width, height;
  std::vector<Ref<UIChip>> chips;
  std::vector<Ref<UIWall>> walls;
  std::vector<Ref<UICover>> covers;
  std::vector<Ref<UIBlocker>> blockers;
  std::vector<Ref<UIBlocked>> blockeds;
  std::vector<Ref<UIPortal>> portals;
  std::vector<Ref<UISpawner>> spawners;
  std::vector<Ref<UIBelt>> belts;
  std::vector<Ref<UIBarrier>> barriers;
  std::vector<Ref<UICurtain>> curtains;
  std::vector<TilemapLink> tile_map_links;
  Vec3 pos_offset;

 private:
  void CreateTilemap(M3Tilemap type, bool fractional, SortingLayer layer, int order);
  void CreateCells(SceneObject& items_holder);
};

}  // namespace game

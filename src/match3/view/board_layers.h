// BoardLayers say what lies above what on the board: the layers of its pictures, and the sorting orders within a layer.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/drawing/renderer.h"

namespace game {

struct BoardLayers {
  static inline const SortingLayer MATS_LAYER{"Mats"};
  static inline const SortingLayer CHIPS_LAYER{"Chips"};
  static inline const SortingLayer SPRITES_LAYER{"Sprites"};
  static inline const SortingLayer HUD_LAYER{"HUD M3"};

  static constexpr int UIM3_SORTING_ORDER = 3000;       // of the window's canvas
  static constexpr Vec3 UIM3_HUD_OFFSET = {0, 0, 100};  // the board lies behind the HUD

  // Tile maps
  static constexpr int SORT_ORDER_TILEMAP_JELLY = -17000;
  static constexpr int SORT_ORDER_TILEMAP_BACK_DELTA = 1;
  static constexpr int SORT_ORDER_TILEMAP_MATS_DELTA = 10;
  static constexpr int SORT_ORDER_TILEMAP_HONEY = 15;
  static constexpr int SORT_ORDER_TILEMAP_HONEY_OUTLINE = 20;

  // Objects in a cell, from the lowest; a chip has its cell's own order.
  static constexpr int BLOCKED_SORT_ORDER = -25000;
  static constexpr int BLOCKER_SORT_ORDER = -20000;
  static constexpr int CHILD_SORT_ORDER = -3000;
  static constexpr int SORT_ORDER_PORTAL = 150;
  static constexpr int COVER_SORT_ORDER = 20000;
  static constexpr int CURTAIN_SORT_ORDER = 25000;
  static constexpr int BARRIER_SORT_ORDER = 30000;
  static constexpr int SORTING_OFFSET_STEP_BY_HEIGHT = 100;  // from a row of cells to the next

  // Moving pieces rise above the others.
  static constexpr int FLY_TO_GOALS_ORDER_MODIFIER = 500;
  static constexpr int CHIP_SWAP_ORDER_MODIFIER = 10000;
};

}  // namespace game

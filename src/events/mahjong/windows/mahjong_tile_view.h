// MahjongTileView is the chip of one tile. Only free ones can be tapped, the others are darker.
#pragma once

#include "common/object_tree.h"
#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/base/task.h"
#include "engine/motion/animator.h"
#include "events/mahjong/mahjong_tile.h"

namespace game {

class MahjongTileView {
 public:
  static constexpr float TILE_SIZE = 77, TILE_LAYER = 4;  // a layer up is a little to the left and up

  MahjongTileView(MahjongTile& tile, SceneObject& layer_root);
  MahjongTileView(const MahjongTileView&) = delete;
  ~MahjongTileView();

  void UpdateSuit();
  void UpdateRepartition(SceneObject& transit_parent);  // it has another suit, or is back in play
  void Update(bool is_free);
  void UpdatePosition();
  Task<void> Spawn(float delay);  // falls to its place

  void SetCanBeTapped(bool value) { can_be_tapped = value; }
  void BrakeUp();
  bool IsIn(NameHash state) const { return animator.IsIn(state); }
  void SetTrigger(NameHash trigger) { animator.SetTrigger(trigger); }

  MahjongTile& tile;
  SceneObject& view;
  Vec3 start_position;  // in the world
  Event<MahjongTile&> OnClick;

 private:
  void Reset();
  void OnClickTile();
  void Mark(NameHash trigger);

  SceneObject& layer_root;
  Animator& animator;
  bool can_be_tapped = false;
  bool is_selected = false, is_hinted = false;  // a selected one doesn't show that it is hinted at
  std::vector<Subscription> handlers;
};

}  // namespace game

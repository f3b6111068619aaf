// MergeCellView is the tile of one cell of a merge field: its item, its lock and the mark that a goal wants the item.
// The item can be dragged off it, and others dropped onto it.
#pragma once

#include <cstdint>
#include <string>

#include "common/object_tree.h"
#include "engine/base/engine_ns.h"
#include "engine/canvas/image.h"
#include "engine/motion/animator.h"
#include "events/merge/merge_field.h"
#include "ui/place.h"
#include "ui/pointer/ui_drag_item.h"
#include "ui/pointer/ui_drop_target.h"

namespace game {

class MergeFieldView;
class VFX;

// The icon of a cell's item, as the finger carries it.
class UICellDragItem final : public UIAttachableDragItem<MergeField::Cell> {};

class MergeCellView {
 public:
  static constexpr NameHash AnimStateDrop{"drop"}, AnimStateSpawn{"spawn"}, AnimStateClick{"click"};

  MergeCellView(MergeFieldView& field, MergeField::Cell& cell, Place tile, SceneObject& drag_root);
  MergeCellView(const MergeCellView&) = delete;
  ~MergeCellView();

  // Update shows the cell as the field has it, unless an animation of the window has the tile.
  void Update(bool immediately);
  void UpdateLock(bool immediately);
  void SetIcon(const std::string& path);  // empty: none
  void AfterSpawn();
  void AfterMerge();
  void AfterClick();

  VFX* ShowVFX(const std::string& path);  // none for an empty path
  void ShowHint();
  void HideHint();
  void Select();
  void Unselect();

  void EnableDrag(bool value) { drag_item->enabled_drag(value); }
  void EnableDrop(bool value) { drop_target->enabled_drop(value); }
  void EnableClick(bool value) { drag_item->enabled_click(value); }

  bool IsInAnimation() const { return animation_stack > 0; }
  void SetInAnimation(bool value) { animation_stack = std::max(animation_stack + (value ? 1 : -1), 0); }

  MergeField::Cell& cell;
  SceneObject& root;
  // Templates of what flies to the tile and from it.
  SceneObject &appearance_icon, &disappearance_icon;
  UICellDragItem* drag_item;

 private:
  static constexpr std::int32_t VFX_SELECT_TAG = 1;  // the one selection of the field

  void ListenToDrags();
  VFX& Attach(VFX& vfx, SceneObject& place, std::int32_t order_offset) const;
  void ShowCompleteMark(bool is_shown, bool immediately);

  MergeFieldView& field;
  SceneObject &vfx_place_holder, &merge_bgr, &border_place_holder, &complete_mark;
  Animator& animator;
  Image& item_image;
  SceneObject* lock_icon;  // may be none
  UIDropTarget* drop_target;
  Ref<VFX> selection_vfx, hint_vfx;
  int animation_stack = 0;  // animations of the window that have the tile
};

}  // namespace game

// MergeFieldBinView is the bin beside a merge field. Each item that is thrown into it fills it by the item's level. A
// full bin pays a new box and keeps the excess.
#pragma once

#include <cstdint>
#include <deque>

#include "common/object_tree.h"
#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/base/task.h"
#include "engine/motion/animator.h"
#include "engine/scene/component.h"
#include "events/merge/merge_field.h"
#include "ui/pointer/switch_counter.h"

namespace game {

class MergeFieldBin;
class SmoothProgressBar;
class UICellDragItem;
class UIDropTarget;

class MergeFieldBinView final : public Component {
 public:
  using Cell = MergeField::Cell;
  static constexpr float TWEEN_TIME = 0.5f, NEW_REWARD_TIME = 1.3f;

  enum class Source { Drop, Selection, BinMode };  // dragged here, sent by a tap on the bin, or tapped itself

  static MergeFieldBinView& Create(SceneObject& root, MergeFieldBin& bin, Configs& configs, MergeField& merge_field);

  void PutTrash(Cell& cell, Source source);
  void UpdateProgress();          // shows the next step of what has become of the fill
  Task<void> UpdateProgresses();  // and all that are left
  Task<void> PlayNewRewardAnim();
  void AfterItemDropped();
  void OnItemPutByClick();

  bool IsClickEnabled() const { return enabled_click.IsOn(); }
  void EnableClick(bool value) { enabled_click.Switch(value); }
  void EnableDrop(bool value);

  // The item is still on the field; the window takes it. The second also has what the full bin pays.
  Event<Cell&, Source> OnPutTrash;
  Event<Cell&, Source, const SettledItems&> OnFull;

 private:
  struct ProgressAnimationSpec {
    std::uint32_t start_progress, finish_progress;
  };

  void Init();
  void InitBar();
  void ListenToDrops();
  void ShowAmount(std::uint32_t amount);
  void SetProgressAnimated(const ProgressAnimationSpec& step);

  MergeFieldBin* bin = nullptr;
  Configs* configs = nullptr;
  MergeField* merge_field = nullptr;
  Ref<UIDropTarget> drop_target;
  Ref<Animator> animator;
  Ref<SmoothProgressBar> progress_bar;
  ProgressAnimationSpec shown{};
  std::deque<ProgressAnimationSpec> progress_anim_queue;
  SwitchCounter enabled_click;
};

}  // namespace game

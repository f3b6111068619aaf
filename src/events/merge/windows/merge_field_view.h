// MergeFieldView is the field of the merge window. It turns taps and drags into what the rules allow, shows what an
// item can merge with, and hints at a move when the player does nothing for a while.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "events/merge/merge_field.h"
#include "events/merge/windows/merge_cell_view.h"

namespace game {

struct ConfMergeFieldVFX;

class MergeFieldView final : public Component {
 public:
  using Cell = MergeField::Cell;
  using CellViews = std::vector<MergeCellView*>;
  static constexpr float IDLE_AWAITING_TIME = 2;

  // Questions that only the window can answer.
  struct Questions {
    std::function<bool(std::uint32_t item, std::int32_t cell_index)> is_aim;    // a goal wants the item in that cell
    std::function<CellViews(MergeFieldView&)> find_first_pre_aim_cells_pair;    // one that brings a goal nearer
    std::function<CellViews(MergeFieldView&)> find_the_most_useful_cells_pair;  // any; both may be empty
  };

  MergeFieldView() = default;
  MergeFieldView(const MergeFieldView&) = delete;

  // The cells lie below the root as tile01 and on. A dragged item goes below the drag root.
  static MergeFieldView& Create(SceneObject& root, SceneObject& drag_root, MergeField& merge_field,
                                const ConfMergeFieldVFX& vfx, Questions questions);
  void Dispose();
  void OnDestroyed() override { Dispose(); }
  void Update() override;

  MergeCellView* FindCellView(const Cell& cell) const;  // none for a cell without a tile
  CellViews GetOccupiedCellViews(bool exclude_locked) const;

  // Hints
  void AfterStart() { LeaveIdle(true); }
  void EnableHelps(bool value);
  void EnterIdle();
  void LeaveIdle(bool start_awaiting);
  void ResetHelpers();
  bool AnyHelpsCanBeActivated();
  MergeCellView* GetSelected() const { return selected; }  // may be none

  // EnableCells counts: each switching off is undone by one switching on.
  void EnableCells(const CellViews& views, bool value);
  void EnableCells(bool value);

  // Taps do something else then, and nothing can be dragged.
  void SetRemoveMode(bool is_on, bool need_help = true);
  void SetBinMode(bool is_on, bool need_help = true);
  void OnTutorialStarted();
  void OnTutorialComplete();

  // The window takes items off the field and puts them there.
  void BeforeExchange(MergeCellView& view);
  void AfterExchange() { LeaveIdle(true); }
  void BeforeAddition();
  void AfterAddition();

  bool CanMergeItem(const Cell& from, const Cell& to) const { return merge_field->CanMerge(from, to) != 0; }
  bool TryApplyItem(Cell& from, Cell& to);  // merges, moves, or answers false

  // The tiles call these functions.
  void OnBeginDrag(MergeCellView& view);
  void OnEndDrag(MergeCellView& view);
  void OnCellClick(MergeCellView& view);

  Event<> OnItemsMerged, OnStartItemDrag, OnEndItemDrag, OnEnterIdle, OnLeaveIdle;
  Event<MergeCellView&> OnItemRemoved, OnPutTrashToBin;
  Event<bool> OnRejectRemove;  // in the bin mode

  MergeField* merge_field = nullptr;
  const ConfMergeFieldVFX* vfx = nullptr;
  Questions questions;

 private:
  enum class Mode { Normal, Remove, Bin };

  void Listen();
  void DoRemove(MergeCellView& view);
  void DoAction(MergeCellView& view);
  void Select(MergeCellView& view);
  void ResetSelection();
  void ForgetView(MergeCellView* view);  // its item is gone
  void SetMode(Mode new_mode, bool need_help);
  void ShowHints(CellViews views);
  void HideHints();

  std::vector<std::unique_ptr<MergeCellView>> cell_views;
  std::vector<Subscription> handlers;
  MergeCellView* selected = nullptr;
  CellViews helped;  // the partners of the selected item, or a move that the player might make
  Mode mode = Mode::Normal;
  bool helps_is_available = true;
  float idle_left = 0;  // seconds; 0: nobody waits
};

}  // namespace game

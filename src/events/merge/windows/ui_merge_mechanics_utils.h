// Hints for a merge field: which move helps most, and which item is needed least, by the open goals and what leads to
// them.
#pragma once

#include <cstdint>

#include "events/merge/windows/merge_field_view.h"

namespace game {

class Configs;
class ExchangePanelView;
struct ProtoMergeItem;

class UIMergeMechanicsUtils {
 public:
  using CellViews = MergeFieldView::CellViews;

  UIMergeMechanicsUtils(Configs& configs, const MergeField& field, const ExchangePanelView& panel)
      : configs(configs), field(field), panel(panel) {}

  // An aim is what an open goal wants; a pre-aim is a lower level of one.
  bool ItemIsAim(std::uint32_t item) const;
  bool ItemIsAim(std::uint32_t item, std::int32_t cell_index) const;  // as many cells as the goal still needs
  bool ItemIsPreAim(const ProtoMergeItem& item) const;

  // Empty when there is none.
  CellViews FindFirstPreAimCellsPair(const MergeFieldView& view) const;
  CellViews FindTheMostUsefulCellsPair(const MergeFieldView& view) const;
  MergeCellView* FindTheMostUselessCell(const MergeFieldView& view) const;  // none without an item that is loose

 private:
  CellViews FindPair(const CellViews& cells) const;
  std::int32_t Level(const ProtoMergeItem& item) const;
  int Kind(const ProtoMergeItem& item) const;  // 0: of no use to a goal, 1: pre-aim, 2: aim

  Configs& configs;
  const MergeField& field;
  const ExchangePanelView& panel;
};

}  // namespace game

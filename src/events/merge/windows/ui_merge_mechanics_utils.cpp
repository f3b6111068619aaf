/*
 * Rates the items on a merge field by the open goals of the exchange panel and picks cells for
 * hints from that. An item is an aim, a pre-aim or of no use, and the searches for a pair or for
 * the least needed item order the cells by this and by level. Nothing is stored between calls:
 * each answer comes from the field and the panel as they are at that moment.
 */
#include "events/merge/windows/ui_merge_mechanics_utils.h"

#include <algorithm>
#include <tuple>

#include "core/collections.h"
#include "events/merge/merge_mechanics_utils.h"
#include "events/merge/windows/exchange_panel_view.h"
#include "records/events/merge_field.h"
#include "save/configs.h"

namespace game {

std::int32_t UIMergeMechanicsUtils::Level(const ProtoMergeItem& item) const {
  return MergeMechanicsUtils::GetIndexItemInGroup(configs, field, item);
}

bool UIMergeMechanicsUtils::ItemIsAim(std::uint32_t item) const {
  const MergeGoal* const goal = panel.GetGoalForItem(item);
  return goal && !goal->IsCompleted();
}

// Tells whether this very cell is needed, by counting the unlocked cells before it with the same
// item. If the goal lacks 2 and the item lies in cells 3, 7 and 9, then 3 and 7 are aims, while 9
// has two before it and is not.
bool UIMergeMechanicsUtils::ItemIsAim(std::uint32_t item, std::int32_t cell_index) const {
  if (!ItemIsAim(item)) return false;
  const auto before = std::ranges::count_if(field.GetCells(), [&](const MergeField::Cell& cell) {
    return cell.GetIndex() < cell_index && !cell.IsLocked() && cell.GetItemId() == item;
  });
  return before < panel.GetGoalForItem(item)->GetLeftAmount();
}

// The level must be strictly lower, so the aim itself is no pre-aim of its own goal: for a goal of
// level 5 these are the lower levels of the same group.
bool UIMergeMechanicsUtils::ItemIsPreAim(const ProtoMergeItem& item) const {
  return std::ranges::any_of(panel.GetOpenGoals(), [&](const MergeGoal* goal) {
    const auto* const aim = configs.Find<ProtoMergeItem>(goal->GetItem()->proto_id);  // none: it asks for coins
    return aim && aim->group == item.group && Level(item) < Level(*aim);
  });
}

// The aim is tested first, so an item that one goal wants and another goal builds upon counts as
// 2.
int UIMergeMechanicsUtils::Kind(const ProtoMergeItem& item) const {
  return ItemIsAim(item.id) ? 2 : ItemIsPreAim(item) ? 1 : 0;
}

// Goals are tried in the panel's order, and the first pair found ends the search. Items that are
// themselves aims of another goal are not left out here, unlike in FindTheMostUsefulCellsPair.
UIMergeMechanicsUtils::CellViews UIMergeMechanicsUtils::FindFirstPreAimCellsPair(const MergeFieldView& view) const {
  const CellViews cells = view.GetOccupiedCellViews(false);
  for (const MergeGoal* goal : panel.GetOpenGoals()) {
    const auto* const aim = configs.Find<ProtoMergeItem>(goal->GetItem()->proto_id);
    if (!aim) continue;
    auto lower = MergeMechanicsUtils::GetItemPredecessorsInGroup(configs, field, *aim);
    std::ranges::reverse(lower);
    for (const ProtoMergeItem* item : lower) {
      CellViews alike;
      std::ranges::copy_if(cells, std::back_inserter(alike),
                           [item](const MergeCellView* cell) { return cell->cell.GetItem() == item; });
      if (CellViews pair = FindPair(alike); !pair.empty()) return pair;
    }
  }
  return {};
}

// Pre-aims first, the highest level of them; then what no goal needs, the lowest level first.
UIMergeMechanicsUtils::CellViews UIMergeMechanicsUtils::FindTheMostUsefulCellsPair(const MergeFieldView& view) const {
  CellViews cells = view.GetOccupiedCellViews(false);
  // Merging an aim would use up what a goal waits for, so no aim takes part, not even a surplus
  // one.
  std::erase_if(cells, [this](const MergeCellView* cell) { return ItemIsAim(cell->cell.GetItemId()); });
  std::ranges::sort(cells, {}, [this](const MergeCellView* cell) {
    const ProtoMergeItem& item = *cell->cell.GetItem();
    const bool is_pre_aim = ItemIsPreAim(item);
    // False sorts before true, and the negated level turns the order round for pre-aims. Pre-aims
    // of levels 3 and 1 give (false, -3) and (false, -1), a useless item of level 1 gives (true,
    // 1), and they come in this order. The index settles ties, so the hint doesn't jump between
    // equal cells.
    return std::tuple(!is_pre_aim, is_pre_aim ? -Level(item) : Level(item), cell->cell.GetIndex());
  });
  return FindPair(cells);
}

// Two that the player can merge.
UIMergeMechanicsUtils::CellViews UIMergeMechanicsUtils::FindPair(const CellViews& cells) const {
  // The first cell in the list that has any partner wins, so the caller's order decides which pair
  // is found.
  for (MergeCellView* one : cells)
    for (MergeCellView* other : cells)
      if (one != other && field.CanMerge(one->cell, other->cell) != 0) return {one, other};
  return {};
}

// Use for a goal outweighs level: a useless item of level 4 is picked before a pre-aim of level 1.
// Between equals the lower cell index wins.
MergeCellView* UIMergeMechanicsUtils::FindTheMostUselessCell(const MergeFieldView& view) const {
  const CellViews cells = view.GetOccupiedCellViews(true);
  const auto use = [this](const MergeCellView* cell) {
    const ProtoMergeItem& item = *cell->cell.GetItem();
    return std::tuple(Kind(item), Level(item), cell->cell.GetIndex());
  };
  return cells.empty() ? nullptr : *std::ranges::min_element(cells, {}, use);
}

}  // namespace game

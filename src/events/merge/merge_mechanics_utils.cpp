/*
 * Places an item in its chain by walking the board's allowed_items, where a chain is the items of
 * one group and their order is the order of levels.
 */
#include "events/merge/merge_mechanics_utils.h"

#include <algorithm>

#include "records/events/merge_field.h"
#include "save/configs.h"

namespace game::MergeMechanicsUtils {

// Gives the distance from the group's first entry, so a chain has to lie unbroken in the list: if
// it starts at position 4, the item at 6 gives 2. An item that isn't allowed gives -1.
std::int32_t GetIndexItemInGroup(Configs& configs, const MergeField& field, const ProtoMergeItem& item) {
  const auto& items = field.conf.allowed_items;
  const auto first = std::ranges::find_if(items, [&](std::uint32_t id) {
    const auto* const other = configs.Find<ProtoMergeItem>(id);
    return other && other->group == item.group;
  });
  const auto own = std::ranges::find(items, item.id);
  if (own == items.end()) return -1;
  return std::int32_t(own - (first == items.end() ? items.begin() : first));
}

std::vector<const ProtoMergeItem*> GetItemPredecessorsInGroup(Configs& configs, const MergeField& field,
                                                              const ProtoMergeItem& item) {
  std::vector<const ProtoMergeItem*> predecessors;
  for (const std::uint32_t id : field.conf.allowed_items) {
    if (id == item.id) return predecessors;
    const auto* const other = configs.Find<ProtoMergeItem>(id);
    if (other && other->group == item.group) predecessors.push_back(other);
  }
  // The item isn't in the list, so what was gathered is dropped.
  return {};
}

// An odd middle cell belongs to the first half: of 7 cells, 0 to 3 pass.
bool IsCellInFirstHalf(const MergeField& field, const MergeField::Cell& cell) {
  return std::size_t(cell.GetIndex()) < (field.GetCells().size() + 1) / 2;
}

}  // namespace game::MergeMechanicsUtils

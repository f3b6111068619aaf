/*
 * Keeps a set of cells in step with two other records: the storage, which remembers items and
 * locks by cell, and the inventory, which counts the items owned. The constructor rebuilds the
 * cells from the storage. Methods that create or destroy items change the inventory and then the
 * cell through SetItem, while Move and ExchangeItem leave the inventory alone. Listeners learn of
 * changes through events such as OnMerged and OnAdded. For a group of new items,
 * FilterOutItemsCanNotBeAppliedWithAutoMerge goes first, then AddWithAutoMerge.
 */
#include "events/merge/merge_field.h"

#include <algorithm>

#include "core/collections.h"
#include "engine/base/error.h"
#include "progression/inventory/inventory.h"
#include "records/events/merge_field.h"
#include "save/configs.h"
#include "script/runtime/conditions.h"

namespace game {

std::uint32_t MergeField::Cell::GetItemId() const {
  return attached_item ? attached_item->id : 0;
}

MergeField::MergeField(Configs& configs, const ConfMergeField& conf, IInventory& inventory, IMergeFieldStorage& storage)
    : conf(conf), configs(configs), inventory(inventory), storage(storage) {
  cells.reserve(conf.cells_amount);
  for (std::uint32_t index = 0; index < conf.cells_amount; ++index) cells.emplace_back(std::int32_t(index));
  FillCells();
}

// A lock comes from the default layout alone; the save can only say that it is gone. An item that the game no longer
// has leaves its cell empty.
void MergeField::FillCells() {
  for (Cell& cell : cells) {
    const auto spec = std::ranges::find(conf.default_items, cell.index, &ConfMergeItemSpec::cell_index);
    const std::uint32_t item = storage.GetCellItem(cell.index);
    // The item is set before the lock, because the lock asks HasItem. A stored lock on a cell
    // whose default item isn't locked has no effect.
    cell.attached_item = item == 0 ? nullptr : configs.Find<ProtoMergeItem>(item);
    cell.is_locked =
        cell.HasItem() && spec != conf.default_items.end() && spec->is_locked && storage.GetCellLocked(cell.index);
  }
  for (const std::int32_t index : storage.GetFilledCells())
    if (index >= std::ssize(cells)) BringBack(index);
}

// An update has taken the cell away. Its item waits there until another one is free.
void MergeField::BringBack(std::int32_t index) {
  const auto* const item = configs.Find<ProtoMergeItem>(storage.GetCellItem(index));
  // Free means free in the storage: a cell whose saved item the game no longer knows looks empty,
  // but its record is not overwritten here.
  const auto free =
      std::ranges::find_if(cells, [this](const Cell& cell) { return storage.GetCellItem(cell.index) == 0; });
  if (!item || free == cells.end()) return;
  storage.SetCellItem(index, 0);
  SetItem(*free, item);
}

const ProtoMergeItem& MergeField::Item(std::uint32_t id) const {
  return configs.Get<ProtoMergeItem>(id);
}

// The order counts: a rule for A and B does not answer for B and A.
const ConfMergeFieldMergeRule* MergeField::FindRule(const ProtoMergeItem& item1, const ProtoMergeItem& item2) const {
  for (const ConfMergeFieldMergeRule& rule : conf.merge_rules)
    if (rule.item1 == item1.id && rule.item2 == item2.id) return &rule;
  return nullptr;
}

// Gives the id of the result, or 0 when the groups differ, no rule fits or the game has no such
// result item.
std::uint32_t MergeField::CanMerge(const ProtoMergeItem& item1, const ProtoMergeItem& item2) const {
  if (item1.group != item2.group) return 0;
  const ConfMergeFieldMergeRule* const rule = FindRule(item1, item2);
  return rule && configs.Find<ProtoMergeItem>(rule->result_item) ? rule->result_item : 0;
}

std::uint32_t MergeField::CanMerge(std::uint32_t item1, std::uint32_t item2) const {
  return CanMerge(Item(item1), Item(item2));
}

// The second cell may be locked: merging into it is what opens it.
std::uint32_t MergeField::CanMerge(const Cell& cell1, const Cell& cell2) const {
  if (cell1.IsLocked() || !cell1.HasItem() || !cell2.HasItem()) return 0;
  return CanMerge(*cell1.GetItem(), *cell2.GetItem());
}

// Either cell may be locked here, but not both.
std::uint32_t MergeField::CanAutoMerge(const Cell& cell1, const Cell& cell2) const {
  if ((cell1.IsLocked() && cell2.IsLocked()) || !cell1.HasItem() || !cell2.HasItem()) return 0;
  return CanMerge(*cell1.GetItem(), *cell2.GetItem());
}

MergeField::Cell* MergeField::FindMergeable(std::uint32_t new_item, const std::vector<Cell*>& ignore_cells) {
  for (Cell& cell : cells)
    if (!cell.IsLocked() && cell.HasItem() && !Contains(ignore_cells, &cell) &&
        CanMerge(*cell.GetItem(), Item(new_item)) != 0)
      return &cell;
  return nullptr;
}

bool MergeField::CanMove(const Cell& cell1, const Cell& cell2) const {
  return cell1.HasItem() && !cell1.IsLocked() && !cell2.HasItem() && !cell2.IsLocked();
}

std::int32_t MergeField::CountEmptyCellsAmount() const {
  return std::int32_t(std::ranges::count(cells, false, &Cell::HasItem));
}

std::vector<MergeField::Cell*> MergeField::FindEmptyCells(std::size_t amount) {
  // A limit of 0 means no limit to GetCellsWithItem, so asking for none must end here.
  if (amount == 0) return {};
  return GetCellsWithItem(0, amount);
}

std::vector<MergeField::Cell*> MergeField::GetCellsWithItem(std::uint32_t item, std::size_t limit) {
  std::vector<Cell*> found;
  for (Cell& cell : cells) {
    if (cell.GetItemId() == item) found.push_back(&cell);
    if (limit != 0 && found.size() == limit) break;
  }
  return found;
}

bool MergeField::Allowed(std::uint32_t item) const {
  return Contains(conf.allowed_items, item) && configs.Find<ProtoMergeItem>(item);
}

bool MergeField::CanAdd(const ItemIds& items, std::uint32_t& required_cells) const {
  const auto empty = std::size_t(CountEmptyCellsAmount());
  // 5 items with 3 empty cells require 2 more. Merges that would save room aren't considered.
  required_cells = empty >= items.size() ? 0 : std::uint32_t(items.size() - empty);
  return required_cells == 0;
}

// Items on cells are in the inventory's total too: 5 owned with 3 on the field leave 2. The max
// stops a negative difference from turning into a huge unsigned number.
std::uint32_t MergeField::GetItemsAmount(std::uint32_t item) const {
  return std::uint32_t(std::max<std::int64_t>(inventory.GetTotalAmount(item) - storage.CountItems(item), 0));
}

bool MergeField::HasItems(const std::vector<ItemAmount>& items) const {
  return std::ranges::all_of(
      items, [this](const ItemAmount& item) { return std::int64_t{GetItemsAmount(item.proto_id)} >= item.amount; });
}

bool MergeField::IsAutoMergeEnabled() const {
  return conf.automerge.enabled && CheckVEXACondition(conf.automerge.availability_condition);
}

std::uint32_t MergeField::GetAutoMergeTutorial() const {
  return conf.automerge.tutorial;
}

// SetItem stores the lock, too: the save may still have that of an item that is no more.
void MergeField::SetItem(Cell& cell, const ProtoMergeItem* item) {
  cell.attached_item = item;
  storage.SetCellItem(cell.index, cell.GetItemId());
  storage.SetCellLocked(cell.index, cell.IsLocked());
}

void MergeField::SetLocked(Cell& cell, bool locked) {
  cell.is_locked = locked;
  storage.SetCellLocked(cell.index, locked);
}

void MergeField::SetCellLocked(std::int32_t index, bool locked) {
  SetLocked(cells.at(std::size_t(index)), locked);
}

// The inventory isn't adjusted, so the caller has to settle the swap there.
void MergeField::ExchangeItem(Cell& cell, const ProtoMergeItem* item) {
  SetItem(cell, item);
}

// The result lands in cell2 and cell1 becomes empty; both end unlocked. The spending comes before
// SetItem, since the ids are read from the cells.
std::uint32_t MergeField::Merge(Cell& cell1, Cell& cell2, bool quiet) {
  const std::uint32_t result = CanAutoMerge(cell1, cell2);
  if (result == 0) throw Error("These cells of the merge field can't merge");
  inventory.Spend(cell1.GetItemId(), 1);
  inventory.Spend(cell2.GetItemId(), 1);
  inventory.Add(result, 1);
  SetItem(cell1, nullptr);
  SetItem(cell2, &Item(result));
  SetLocked(cell1, false);
  SetLocked(cell2, false);
  if (!quiet) OnMerged(cell1, cell2);
  return result;
}

// The cell must hold an item. The new one passes through the inventory, so the net change is one
// `existing` less and one result more. No event is sent from here.
void MergeField::AddAndMerge(Cell& cell, std::uint32_t new_item) {
  const std::uint32_t existing = cell.GetItemId(), result = CanMerge(existing, new_item);
  if (result == 0) throw Error("A new item can't merge into this cell of the merge field");
  inventory.Add(new_item, 1);
  inventory.Spend(existing, 1);
  inventory.Spend(new_item, 1);
  inventory.Add(result, 1);
  SetItem(cell, &Item(result));
  SetLocked(cell, false);
}

// Nothing is checked here, so CanMove must have been asked: an item in cell2 would be overwritten.
void MergeField::Move(Cell& cell1, Cell& cell2) {
  const ProtoMergeItem* const item = cell1.GetItem();
  SetItem(cell1, nullptr);
  SetItem(cell2, item);
  OnMoved(cell1, cell2);
}

MergeField::Additions MergeField::Add(const ItemIds& items) {
  const std::vector<Cell*> targets = FindEmptyCells(items.size());
  if (targets.size() < items.size()) throw Error("The merge field has no room for the new items");
  Additions additions;
  for (std::size_t i = 0; i < items.size(); ++i) {
    inventory.Add(items[i], 1);
    SetItem(*targets[i], &Item(items[i]));
    additions.push_back(SingleItemAdditionInfo{targets[i], items[i]});
  }
  OnAdded(targets);
  return additions;
}

// The cell should be empty. An item already in it would lose its place but stay in the inventory.
MergeField::SingleItemAdditionInfo MergeField::Add(Cell& cell, std::uint32_t item) {
  inventory.Add(item, 1);
  SetItem(cell, &Item(item));
  OnAdded({&cell});
  return {&cell, item};
}

void MergeField::TakeOff(Cell& cell) {
  if (!cell.HasItem()) throw Error("This cell of the merge field is empty");
  inventory.Spend(cell.GetItemId(), 1);
  SetItem(cell, nullptr);
}

void MergeField::Remove(Cell& cell) {
  TakeOff(cell);
  OnRemoved(cell);
}

void MergeField::PutInBin(Cell& cell) {
  TakeOff(cell);
  OnPutInBin(cell);
}

void MergeField::Clear() {
  for (Cell& cell : cells)
    if (cell.HasItem()) Remove(cell);
  storage.Clear();
}

void MergeField::InitDefaultCells() {
  for (const ConfMergeItemSpec& spec : conf.default_items) {
    // Add stores the lock the cell has now, so the layout's lock must follow it.
    Add(cells.at(std::size_t(spec.cell_index)), spec.item_proto_id);
    SetCellLocked(spec.cell_index, spec.is_locked);
  }
}

// Returns the size of the list when `items[position]` has no partner behind it.
std::size_t MergeField::TryFindMergeableItem(const ItemIds& items, std::size_t position) const {
  std::size_t other = position + 1;
  while (other < items.size() && CanMerge(items[position], items[other]) == 0) ++other;
  return other;
}

// FilterOutItemsCanNotBeAppliedWithAutoMerge keeps the items that AddWithAutoMerge surely has room for; when results
// merge again, there may be room for more.
MergeField::ItemIds MergeField::FilterOutItemsCanNotBeAppliedWithAutoMerge(const ItemIds& items) {
  ItemIds fitting, rest;
  std::vector<Cell*> claimed;
  for (const std::uint32_t item : items) {
    if (!Allowed(item)) continue;
    Cell* const cell = FindMergeable(item, claimed);
    // A claimed cell is passed over afterwards, so no two items count on the same one.
    if (cell) claimed.push_back(cell);
    (cell ? fitting : rest).push_back(item);
  }
  auto free = std::size_t(CountEmptyCellsAmount());
  for (std::size_t i = 0; i < rest.size();) {
    const std::size_t j = TryFindMergeableItem(rest, i);
    if (j == rest.size() || free == 0) {
      ++i;
      continue;
    }
    // A pair becomes one item and takes one free cell. The later index is erased first so that the
    // earlier stays right, and `i` then points at the next item.
    fitting.insert(fitting.end(), {rest[i], rest[j]});
    rest.erase(rest.begin() + std::ptrdiff_t(j));
    rest.erase(rest.begin() + std::ptrdiff_t(i));
    --free;
  }
  // Single items need a cell each. With 2 free cells and A, A, B, C, where A merges with A, the
  // pair takes one cell, B the other, and C is dropped.
  rest.resize(std::min(rest.size(), free));
  AddRange(fitting, rest);
  return fitting;
}

MergeField::Additions MergeField::AddWithAutoMerge(ItemIds items) {
  Additions additions;
  std::erase_if(items, [&](std::uint32_t item) {
    Cell* const cell = FindMergeable(item);
    if (!cell) return false;
    const std::uint32_t existing = cell->GetItemId();
    AddAndMerge(*cell, item);
    additions.push_back(AutoMergeItemAdditionInfo{cell, existing, item, cell->GetItemId()});
    return true;
  });
  for (std::size_t i = 0; i < items.size();) {
    const std::size_t j = TryFindMergeableItem(items, i);
    if (j == items.size()) {
      ++i;
      continue;
    }
    // at(0) throws when no cell is empty, so the list should have been filtered first.
    Cell& cell = *FindEmptyCells(1).at(0);
    const std::uint32_t result = CanMerge(items[i], items[j]);
    // Only the result enters the inventory; the two items of the pair never do.
    Add(cell, result);
    additions.push_back(AutoMergeItemsPairAdditionInfo{&cell, items[i], items[j], result});
    items.erase(items.begin() + std::ptrdiff_t(j));
    items.erase(items.begin() + std::ptrdiff_t(i));
  }
  const std::vector<Cell*> targets = FindEmptyCells(items.size());
  for (std::size_t i = 0; i < items.size(); ++i) additions.push_back(Add(*targets.at(i), items[i]));
  return additions;
}

// TryAutoMergeCells passes the cells once, from the first: each takes its partner from as far behind as there is one,
// and isn't merged again.
std::vector<MergeField::MergeInfo> MergeField::TryAutoMergeCells(const std::vector<Cell*>& new_cells) {
  std::vector<MergeInfo> merges;
  for (std::size_t to = 0; to < cells.size(); ++to)
    for (std::size_t from = cells.size() - 1; from > to; --from) {
      Cell &source = cells[from], &target = cells[to];
      if (!Contains(new_cells, &source) && !Contains(new_cells, &target)) continue;
      // A cell emptied by an earlier merge fails this test, too.
      if (CanAutoMerge(source, target) == 0) continue;
      const std::uint32_t item1 = source.GetItemId(), item2 = target.GetItemId();
      merges.push_back({&source, &target, item1, item2, Merge(source, target, true)});
      break;
    }
  return merges;
}

}  // namespace game

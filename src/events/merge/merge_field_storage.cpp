/*
 * Keeps a board's saved state as a list of rows that are searched by cell index; a cell without a
 * row reads as empty and unlocked. Load appends rows, the setters change or add them, and Save
 * packs those with an item. No index is checked against the board's size, so rows of cells it no
 * longer has stay.
 */
#include "events/merge/merge_field_storage.h"

#include <algorithm>

namespace game {
namespace {

constexpr std::uint32_t NEVER_SAVED_ITEM = 182002098;
constexpr std::uint8_t LOCKED = 1;

}  // namespace

const MergeFieldStorage::CellData* MergeFieldStorage::TryGetCellData(std::int32_t index) const {
  const auto found = std::ranges::find(cells, index, &CellData::index);
  return found == cells.end() ? nullptr : &*found;
}

// The reference holds only until the next row is appended, which may move them all. The setters
// use it at once.
MergeFieldStorage::CellData& MergeFieldStorage::GetOrAddCellData(std::int32_t index) {
  const auto found = std::ranges::find(cells, index, &CellData::index);
  return found == cells.end() ? cells.emplace_back(CellData{index}) : *found;
}

std::uint32_t MergeFieldStorage::GetCellItem(std::int32_t index) const {
  const CellData* const cell = TryGetCellData(index);
  return cell ? cell->item_proto_id : 0;
}

void MergeFieldStorage::SetCellItem(std::int32_t index, std::uint32_t item_proto_id) {
  GetOrAddCellData(index).item_proto_id = item_proto_id;
}

void MergeFieldStorage::SetCellLocked(std::int32_t index, bool locked) {
  GetOrAddCellData(index).is_locked = locked;
}

bool MergeFieldStorage::GetCellLocked(std::int32_t index) const {
  const CellData* const cell = TryGetCellData(index);
  return cell && cell->is_locked;
}

std::int64_t MergeFieldStorage::CountItems(std::uint32_t item_proto_id) const {
  return std::ranges::count(cells, item_proto_id, &CellData::item_proto_id);
}

std::vector<std::int32_t> MergeFieldStorage::GetFilledCells() const {
  std::vector<std::int32_t> filled;
  for (const CellData& cell : cells)
    if (cell.item_proto_id != 0) filled.push_back(cell.index);
  return filled;
}

// Load each index once: the lookups stop at its first row.
void MergeFieldStorage::Load(std::int32_t index, std::uint32_t item_proto_id, bool locked) {
  cells.push_back({index, item_proto_id, locked});
}

std::vector<DataMergeFieldCell> MergeFieldStorage::Save() const {
  std::vector<DataMergeFieldCell> rows;
  for (const CellData& cell : cells) {
    // An empty cell's lock goes with its row, so it reads as unlocked after a reload.
    if (cell.item_proto_id == 0 || cell.item_proto_id == NEVER_SAVED_ITEM) continue;
    DataMergeFieldCell& row = rows.emplace_back();
    row.id = CellId{cell.index, tag_}.Pack();
    row.item_proto_id = cell.item_proto_id;
    row.is_locked = cell.is_locked ? LOCKED : 0;
  }
  return rows;
}

}  // namespace game

// The board's cells: putting objects into them, finding them there, marking and counting them.
#include "match3/sim/extensions.h"
#include "match3/sim/sim.h"
#include "match3/sim/specifics/specifics.h"

namespace game {

// Keeps the link between objects and the cells they cover, and answers questions about it: whether
// a place is free, which cell holds an object, what is marked and how many objects fit a
// specification. An object larger than one cell is referenced from each board cell under its
// rectangle, so placing, removing and counting must all allow for several cells sharing it. Most
// searches look at the current field, while counting can also take in the other fields or a single
// zone.
void M3Sim::CellPlace(int cell_layer, M3Pos pos, M3ICellObject* obj) {
  obj->set_pos(pos);
  for (M3RectIterator it(obj->rect()); it.Next();)
    if (M3Cell* cell = field->cells.TryAt(it.pos)) cell->Place(cell_layer, obj, false);
}

// The hook runs first, while the cells still hold the object. All cells are searched instead of
// its rectangle, so removal works even if its position has changed since it was placed.
void M3Sim::CellUnplace(M3ICellObject* obj) {
  OnCellUnplace(obj);
  for (M3Cell& cell : field->all_cells()) cell.Unplace(obj);
}

// For a large object this is the first covering cell in field order, which need not be the one at
// its pos().
M3Cell* M3Sim::FindHostCell(const M3ICellObject* obj) const {
  if (!obj) return nullptr;
  for (M3Cell& cell : field->all_cells())
    if (cell.Contains(obj)) return &cell;
  return nullptr;
}

// A position off the board counts as not empty, so IsEmpty also refuses a rectangle that sticks
// out over the edge.
bool M3Sim::IsEmptyAt(int layer_idx, M3Pos pos) const {
  const M3Cell* cell = field->cells.TryAt(pos);
  return cell && !(*cell)[layer_idx];
}

bool M3Sim::IsEmpty(int layer_idx, const M3Rect& rect) const {
  for (M3RectIterator it(rect); it.Next();)
    if (!IsEmptyAt(layer_idx, it.pos)) return false;
  return true;
}

// Gives the area the object would cover at pos, without moving it.
M3Rect M3Sim::GetRectAt(M3Pos pos, const M3ICellObject& obj) {
  const M3Rect rect = obj.rect();
  return {pos, rect.width, rect.height};
}

// Marks.

void M3Sim::AddMarkerToChip(M3Chip& chip, M3MarkerType marker_type, M3Chips chip_type, bool default_state) {
  if (M3ConfLevelSpecifics* s = M3Specifics::marker.GetOrCreateSpecifics(&chip, fields.current_idx()))
    M3Specifics::marker.CellSetMarkerExists(*s, marker_type, true);
  OnMarkerAdded(&chip, marker_type, chip_type, default_state);
}

void M3Sim::RemoveMarkerFromChip(M3Chip& chip, M3MarkerType marker_type, const std::string& extra_data) {
  // Unlike adding, removal does not create missing specifics; OnMarkerRemoved is called either
  // way.
  if (M3ConfLevelSpecifics* s = chip.FindSpecifics(M3LevelSpecificsType::SetSettingsMarker))
    M3Specifics::marker.CellSetMarkerExists(*s, marker_type, false);
  OnMarkerRemoved(&chip, marker_type, extra_data);
}

bool M3Sim::HasAnyMark(M3Pos pos) const {
  const M3Cell* cell = field->cells.TryAt(pos);
  if (!cell) return false;
  if (cell->HasAnyMark()) return true;
  if (!cell->chip) return false;
  // A large chip shares the marks beneath it: for a 2 x 2 chip at (2, 2), asking about (3, 3) also
  // finds a mark on (2, 3).
  for (auto it = field->cells.GetIterator(cell->chip->rect()); it.Next();)
    if (it.item->HasMark()) return true;
  return false;
}

M3Chip* M3Sim::FindMarkedChip(std::uint32_t mark) const {
  for (M3Chip* chip : field->chips)
    if (chip->mark == mark) return chip;
  return nullptr;
}

M3Cell* M3Sim::FindMarkedCell(std::uint32_t mark) const {
  for (M3Cell& cell : field->all_cells())
    if (cell.HasMark(mark)) return &cell;
  return nullptr;
}

// Counting.

std::int32_t M3Sim::CountCellObjects(const M3CellObjectSpecification& spec) const {
  std::int32_t count = 0;
  for (const auto& level_field : fields) count += CountCellObjects(spec, *level_field);
  return count;
}

std::int32_t M3Sim::CountCellObjects(const M3CellObjectSpecification& spec, const M3Field& field) {
  std::int32_t count = 0;
  for (const M3Cell& cell : field.all_cells()) count += CountObjectsInCell(spec, &cell);
  return count;
}

std::int32_t M3Sim::CountCellObjects(const M3CellObjectSpecification& spec, const M3Field& field,
                                     const M3FieldZone* zone) {
  // Without a zone the whole field is counted.
  if (!zone) return CountCellObjects(spec, field);
  std::int32_t count = 0;
  for (auto it = field.cells.GetIterator(zone->rect); it.Next();) count += CountObjectsInCell(spec, it.item);
  return count;
}

std::int32_t M3Sim::CountObjectsInCell(const M3CellObjectSpecification& spec, const M3Cell* cell) {
  if (!cell || (spec.marked && cell->HasAnyMark())) return 0;
  std::int32_t count = 0;
  for (int layer = 0; layer < M3Cell::MAX_LAYERS; ++layer) {
    const M3ICellObject* obj = (*cell)[layer];
    if (!obj) continue;
    const M3Rect rect = obj->rect();
    // A 2 x 2 object at (3, 3) is met in four cells but counted only in the one at (3, 3). So a
    // zone that covers just its other cells does not count it. Single-cell objects count wherever
    // they are held, even when their pos() differs from the cell's.
    if (obj->pos() == cell->pos || (rect.width == 1 && rect.height == 1)) count += CountObjectsInCell(spec, *obj);
  }
  return count;
}

std::int32_t M3Sim::CountObjectsInCell(const M3CellObjectSpecification& spec, const M3ICellObject& obj) {
  std::int32_t count = spec.Matches(obj);
  // Children are counted recursively, so an object nested several levels deep still adds to the
  // total.
  if (const M3ICellObject* child = obj.child_obj()) count += CountObjectsInCell(spec, *child);
  // What is about to go has given its pieces away, and they may land before it is gone.
  const auto* precalc = spec.alive && !obj.is_alive() ? nullptr : obj.precalc_goals_specs();
  if (precalc) count += CountPrecalcGoals(*precalc, spec.type);
  return count;
}

std::int32_t M3Sim::CountBelts(const M3Field& field, const M3FieldZone* zone) {
  std::int32_t count = 0;
  // The condition adds 1 or 0 per cell, and a null zone lets the whole field through.
  for (const M3Cell& cell : field.all_cells()) count += cell.belt && (!zone || zone->rect.Contains(cell.pos));
  return count;
}

}  // namespace game

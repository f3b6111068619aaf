/*
 * Keeps two maps by tag: the cell storages that are saved and loaded, and the live boards built on
 * them. A board is made on the first GetField and is handed the storage of its tag, which is made
 * then if no save brought it. Load drops the boards too, so a reference to one must not be kept
 * across it.
 */
#include "events/merge/merge_fields_manager.h"

#include "core/collections.h"
#include "events/gvnt_capabilities.h"
#include "events/merge/merge_field.h"
#include "records/events/merge_field.h"
#include "records/save/state.h"
#include "save/configs.h"

namespace game {

MergeFieldsManager::MergeFieldsManager(Configs& conf, IInventory& inventory) : conf(conf), inventory(inventory) {}
MergeFieldsManager::~MergeFieldsManager() = default;

MergeField& MergeFieldsManager::GetField(std::uint32_t field_id) {
  const auto& field = conf.Get<ConfMergeField>(field_id);
  // Two configs with one tag get the same board, built from whichever config was asked for first.
  auto& board = tag_2_field_map[field.tag];
  if (!board) board = std::make_unique<MergeField>(conf, field, inventory, GetOrCreateFieldState(field.tag));
  return *board;
}

MergeField& MergeFieldsManager::GetField(const IActivityWithMergeField& activity) {
  return GetField(activity.GetFieldId());
}

MergeFieldStorage& MergeFieldsManager::GetOrCreateFieldState(EnumMergeFieldTag tag) {
  auto& state = tag_2_field_state_map[tag];
  if (!state) state = std::make_unique<MergeFieldStorage>(tag);
  return *state;
}

void MergeFieldsManager::Load(DataGame& state) {
  // The boards go first, because they were handed references to the storages cleared next.
  tag_2_field_map.clear();
  tag_2_field_state_map.clear();
  for (const DataMergeFieldCell& row : state.merge_field_cells) {
    const CellId id = CellId::Unpack(row.id);
    GetOrCreateFieldState(id.merge_field_tag).Load(id.index, row.item_proto_id, (row.is_locked & 1) != 0);
  }
}

void MergeFieldsManager::Save(DataGame& state) {
  state.merge_field_cells.clear();
  for (const auto& [tag, field_state] : tag_2_field_state_map) AddRange(state.merge_field_cells, field_state->Save());
}

}  // namespace game

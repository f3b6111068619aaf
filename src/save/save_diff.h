// GetDiff finds what has changed between two states of the save: the changed fields of the changed rows, and the ids of
// the removed ones. The dirty masks of the diff state say what of it has to travel.
#pragma once

#include <vector>

#include "records/save/state.h"

namespace game {

// GetDiff is true when anything differs from the older state. It fills the diff state and adds to the removed ids where
// they are given, and sorts the tables of both states by their primary ids.
bool GetDiff(DataGame& current, DataGame& old, DataGame* diff = nullptr, std::vector<DataClassIds>* removed = nullptr);

// The steps of the diff. Rows are records with a dirty mask.

// CompareAndMarkFields marks in a row's mask the fields that differ from the older row and, where any does, the primary
// ones. It answers true when none differs.
bool CompareAndMarkFields(RecordRef a, RecordView b);

// `field` describes a single record that both states have; `table`, a list of rows. `changed` may be null.
bool DiffOne(const Field& field, const void* current, const void* old, void* changed);
bool DiffCollection(const Field& table, void* items, void* old_items, void* changed,
                    std::vector<DataClassIds>* removed);
std::uint64_t PrimaryIdOf(RecordView row);
void SortByPrimaryId(const Field& table, void* list);

// GetClassRemovedIds gives the ids of one class, in an entry that is made when there is none.
std::vector<std::uint64_t>& GetClassRemovedIds(std::vector<DataClassIds>& removed_ids, std::uint32_t class_id);

}  // namespace game

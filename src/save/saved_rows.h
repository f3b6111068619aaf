// FencedPart is the part of a side activity in the save, with its fence. Rows that can't be loaded stay as they were,
// over any number of saves, and are loaded when their records are back. A row whose own record is gone waits alone.
#pragma once

#include <algorithm>
#include <memory>
#include <type_traits>
#include <utility>

#include "common/g.h"
#include "common/side_activities.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "save/persistent.h"

namespace game {

template <auto Table>
void CopyTable(const DataGame& from, DataGame& to) {
  to.*Table = from.*Table;
}

// Rows names a table that belongs to one entry.
template <auto Table>
SavedTable Rows() {
  return {CopyTable<Table>};
}

// This form of Rows is for rows about something that an update can take away. HasRecord says whether it is there.
template <auto Table, auto HasRecord>
SavedTable Rows() {
  const auto part = [](DataGame& state, DataGame& waiting) {
    auto& rows = state.*Table;
    const auto gone = std::stable_partition(rows.begin(), rows.end(), HasRecord);
    (waiting.*Table).assign(std::make_move_iterator(gone), std::make_move_iterator(rows.end()));
    rows.erase(gone, rows.end());
  };
  // A row that has begun anew meanwhile makes place for the one that the player has.
  const auto join = [](const DataGame& waiting, DataGame& state) {
    auto& rows = state.*Table;
    for (const auto& row : waiting.*Table) {
      const RecordTable& type = std::remove_cvref_t<decltype(row)>::TABLE;
      const Field& key = type.fields[type.key_field];
      std::erase_if(rows, [&](const auto& other) { return SameField(key, key.in(&row), key.in(&other)); });
      rows.push_back(row);
    }
  };
  return {CopyTable<Table>, part, join};
}

// JoinNumbered gives the waiting rows new running numbers: other rows may have got theirs meanwhile.
template <auto Table>
void JoinNumbered(const DataGame& waiting, DataGame& state) {
  std::uint32_t id = 0;
  for (const auto& row : state.*Table) id = std::max(id, row.id);
  for (const auto& row : waiting.*Table) (state.*Table).emplace_back(row).id = ++id;
}

// NumberedRows is Rows for a table whose key is a running number.
template <auto Table, auto HasRecord>
SavedTable NumberedRows() {
  return {CopyTable<Table>, Rows<Table, HasRecord>().part, JoinNumbered<Table>};
}

// NAMES tells whether the record is there that a row names in this field.
template <class Record, auto Field>
inline constexpr auto NAMES = [](const auto& row) { return G::self->conf->Find<Record>(row.*Field) != nullptr; };

class FencedPart final : public IPersistent {
 public:
  FencedPart(IPersistent& part, std::shared_ptr<SideActivity> activity, SavedPart saved)
      : part(part), activity(std::move(activity)), saved(std::move(saved)) {}

  void Load(DataGame& state) override {
    CopyRows(state, kept);  // first: loading may change the state
    for (const SavedTable& table : saved.tables)
      if (table.part) table.part(state, waiting);
    const bool is_loaded = activity->fence->Try("loading", [&] { part.Load(state); });
    activity->has_loaded &= is_loaded;
    is_loaded ? Join(state) : CopyRows(kept, state);
  }
  void Save(DataGame& state) override {
    const bool is_saved = activity->has_loaded && activity->fence->TryAnyway("saving", [&] { part.Save(state); });
    if (!is_saved) return CopyRows(kept, state);
    Join(state);
    CopyRows(state, kept);
  }

 private:
  void Join(DataGame& state) const {
    for (const SavedTable& table : saved.tables)
      if (table.join) table.join(waiting, state);
  }
  void CopyRows(const DataGame& from, DataGame& to) const {
    for (const SavedTable& table : saved.tables) table.copy(from, to);
  }

  IPersistent& part;
  const std::shared_ptr<SideActivity> activity;
  const SavedPart saved;
  DataGame kept;     // the rows as they were last known to be whole
  DataGame waiting;  // those whose record is gone
};

}  // namespace game

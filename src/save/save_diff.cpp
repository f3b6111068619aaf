#include "save/save_diff.h"

#include <algorithm>

namespace game {
namespace {

// Rows is one table of rows, by position.
struct Rows {
  Rows(const Field& table, const void* list) : type(*table.record), stride(table.list->stride) {
    const ListOps::Span span = table.list->span(list);
    first = span.first;
    count = span.count;
  }
  RecordView operator[](std::size_t i) const { return {type, first + i * stride}; }
  std::uint64_t id(std::size_t i) const { return PrimaryIdOf((*this)[i]); }

  const RecordTable& type;
  std::size_t stride;
  const char* first;
  std::size_t count;
};

FieldsMask ChangedFields(RecordView a, RecordView b) {
  FieldsMask mask(a.table->fields_count);
  bool equal = true;
  int index = 0;
  for (const Field& field : *a.table) {
    if (field.always_sent || !SameField(field, field.in(a.at), field.in(b.at))) {
      mask.SetMask(index, true);
      equal = false;
    }
    ++index;
  }
  if (!equal) mask.items[0] |= a.table->primary_fields;
  return mask;
}

bool IsClean(const FieldsMask& mask) {
  return mask.GetDirtyFieldsCount() == 0;
}

void Append(const Field& table, void* list, RecordView row, const FieldsMask& mask) {
  const std::size_t count = table.list->span(list).count;
  const RecordRef copy(*table.record, table.list->resize(list, count + 1) + count * table.list->stride);
  CopyRecord(copy, row);
  MaskOf(copy) = mask;
}

}  // namespace

std::uint64_t PrimaryIdOf(RecordView row) {
  const Field& key = row.table->fields[row.table->key_field];
  const void* const at = key.in(row.at);
  switch (key.kind) {
    case FieldKind::UINT64: return *static_cast<const std::uint64_t*>(at);
    case FieldKind::ENUM: return std::uint64_t(*static_cast<const std::int32_t*>(at));
    default: return *static_cast<const std::uint32_t*>(at);
  }
}

bool CompareAndMarkFields(RecordRef a, RecordView b) {
  MaskOf(a) = ChangedFields(a, b);
  return IsClean(MaskOf(a));
}

bool DiffOne(const Field& field, const void* current, const void* old, void* changed) {
  const FieldsMask mask = ChangedFields({*field.record, current}, {*field.record, old});
  if (IsClean(mask)) return false;
  if (changed) {
    CopyField(field, changed, current);
    MaskOf({*field.record, changed}) = mask;
  }
  return true;
}

std::vector<std::uint64_t>& GetClassRemovedIds(std::vector<DataClassIds>& removed_ids, std::uint32_t class_id) {
  for (DataClassIds& known : removed_ids)
    if (known.class_id == class_id) return known.ids;
  removed_ids.emplace_back().class_id = class_id;
  return removed_ids.back().ids;
}

void SortByPrimaryId(const Field& table, void* list) {
  const Rows rows(table, list);
  struct Place {
    std::uint64_t id;
    std::size_t from;
  };
  std::vector<Place> order(rows.count);
  for (std::size_t i = 0; i < rows.count; ++i) order[i] = {rows.id(i), i};
  const auto below = [](const Place& a, const Place& b) { return a.id < b.id; };
  if (std::is_sorted(order.begin(), order.end(), below)) return;
  std::stable_sort(order.begin(), order.end(), below);
  std::vector<std::size_t> places(rows.count);
  for (std::size_t i = 0; i < rows.count; ++i) places[i] = order[i].from;
  table.list->reorder(list, places.data());
}

bool DiffCollection(const Field& table, void* items, void* old_items, void* changed,
                    std::vector<DataClassIds>* removed) {
  if (changed) table.list->resize(changed, 0);
  SortByPrimaryId(table, items);
  SortByPrimaryId(table, old_items);
  const Rows now(table, items), before(table, old_items);
  const FieldsMask all = FieldsMask::MakeDirty(now.type.fields_count);
  bool differs = false;
  for (std::size_t i = 0, j = 0; i < now.count || j < before.count;) {
    if (j == before.count || (i < now.count && now.id(i) < before.id(j))) {
      if (changed) Append(table, changed, now[i], all);
      differs = true;
      ++i;
    } else if (i == now.count || before.id(j) < now.id(i)) {
      // Where rows share an id, one of them going away doesn't remove the id.
      const bool remains = i > 0 && now.id(i - 1) == before.id(j);
      if (removed && !remains) GetClassRemovedIds(*removed, now.type.class_id).push_back(before.id(j));
      differs = true;
      ++j;
    } else {
      const FieldsMask mask = ChangedFields(now[i], before[j]);
      if (!IsClean(mask)) {
        if (changed) Append(table, changed, now[i], mask);
        differs = true;
      }
      ++i;
      ++j;
    }
  }
  return differs;
}

bool GetDiff(DataGame& current, DataGame& old, DataGame* diff, std::vector<DataClassIds>* removed) {
  if (diff) diff->reset();
  bool all_equal = true;
  int index = 0;
  for (const Field& field : DataGame::TABLE) {
    void* now = field.in(&current);
    void* before = field.in(&old);
    void* changed = diff ? field.in(diff) : nullptr;
    bool differs = false;
    if (field.list) {
      differs = DiffCollection(field, now, before, changed, removed);
    } else if (field.kind == FieldKind::RECORD) {
      differs = DiffOne(field, now, before, changed);
    } else {
      differs = !SameField(field, now, before);
      if (diff) CopyField(field, changed, now);  // the account's id stands in every diff
    }
    if (differs && diff) diff->fields_mask.SetMask(index, true);
    all_equal = all_equal && !differs;
    ++index;
  }
  return !all_equal;
}

}  // namespace game

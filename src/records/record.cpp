/*
 * Resets, copies, compares and marks records by walking their field tables, so that one set of
 * functions serves for any class. The functions for a record go through its fields, and those for
 * a value switch on the field's kind and call back into the record functions for a nested record.
 * Lists are handled in between, element by element over raw memory. The methods of BaseMetaStruct
 * hand their own table and address to these functions. Lookups of records and enumerations are
 * binary searches and need sorted lists.
 */
#include "records/record.h"

#include <algorithm>
#include <cstring>

#include "engine/base/error.h"
#include "records/registry.h"

namespace game {
namespace {

template <class T>
T& As(void* at) {
  return *static_cast<T*>(at);
}
template <class T>
const T& As(const void* at) {
  return *static_cast<const T*>(at);
}

// NumberSize is 0 for what is no number.
std::size_t NumberSize(FieldKind kind) {
  switch (kind) {
    case FieldKind::BOOL:
    case FieldKind::UINT8: return 1;
    case FieldKind::UINT16: return 2;
    case FieldKind::INT32:
    case FieldKind::UINT32:
    case FieldKind::ENUM:
    case FieldKind::FLOAT32: return 4;
    case FieldKind::INT64:
    case FieldKind::UINT64:
    case FieldKind::FLOAT64: return 8;
    default: return 0;
  }
}

void ResetValue(const Field& field, void* at) {
  switch (field.kind) {
    case FieldKind::STRING: As<std::string>(at).assign(field.initial.text ? field.initial.text : ""); break;
    case FieldKind::FLOAT32: As<float>(at) = float(field.initial.number); break;
    case FieldKind::FLOAT64: As<double>(at) = field.initial.number; break;
    case FieldKind::RECORD:
      ResetRecord({*field.record, at});
      // The text has to go in after ResetRecord, which would overwrite it. It lands in the first
      // field that the nested record doesn't inherit, so that field must be a string.
      if (field.initial.text) As<std::string>(field.record->OwnFields().begin()->in(at)) = field.initial.text;
      break;
    case FieldKind::REF:
      // An initial integer of 0 makes the reference start empty; any other value makes it start
      // like a POLY.
      if (!field.initial.integer) {
        As<PolyRecord>(at) = PolyRecord();
        break;
      }
      [[fallthrough]];
    case FieldKind::POLY:
      // A record that is already held is reset in place and keeps its class, even a derived one.
      // An empty pointer gets a new record of the declared class, or stays empty when that class
      // has no create.
      if (PolyRecord& held = As<PolyRecord>(at))
        held.record()->reset();
      else if (field.record->create)
        held = PolyRecord(field.record->create());
      break;
    // The default is 64 bits wide and the field takes as many of its first bytes as it has itself:
    // -5 in an INT32 becomes FB FF FF FF.
    default: std::memcpy(at, &field.initial.integer, NumberSize(field.kind));  // the low bytes come first
  }
}

void CopyValue(const Field& field, void* to, const void* from) {
  switch (field.kind) {
    case FieldKind::STRING: As<std::string>(to) = As<std::string>(from); break;
    case FieldKind::RECORD: CopyRecord({*field.record, to}, {*field.record, from}); break;
    case FieldKind::POLY:
    case FieldKind::REF: As<PolyRecord>(to) = As<PolyRecord>(from); break;
    default: std::memcpy(to, from, NumberSize(field.kind));
  }
}

bool SameValue(const Field& field, const void* a, const void* b) {
  switch (field.kind) {
    case FieldKind::STRING: return As<std::string>(a) == As<std::string>(b);
    // Compared as numbers and not as bytes: 0.0 equals -0.0, and a NaN makes a record differ even
    // from its own copy.
    case FieldKind::FLOAT32: return As<float>(a) == As<float>(b);
    case FieldKind::FLOAT64: return As<double>(a) == As<double>(b);
    case FieldKind::RECORD: return SameRecord({*field.record, a}, {*field.record, b});
    case FieldKind::POLY:
    case FieldKind::REF: {
      const BaseMetaStruct* left = As<PolyRecord>(a).record();
      const BaseMetaStruct* right = As<PolyRecord>(b).record();
      // Two empty pointers are equal, while an empty one never equals a held record.
      return left && right ? SameRecord(*left, *right) : left == right;
    }
    default: return std::memcmp(a, b, NumberSize(field.kind)) == 0;
  }
}

// Find looks for a table in a list that is sorted by this field.
template <class Table, class Key>
const Table* Find(TableList<Table> tables, Key Table::*field, const Key& key) {
  // For an absent key lower_bound gives the next greater entry or the end, so both have to be
  // ruled out before the entry counts as found.
  const auto found = std::ranges::lower_bound(tables, key, {}, field);
  return found != tables.end() && (*found)->*field == key ? *found : nullptr;
}

}  // namespace

constinit const RecordTable BaseMetaStruct::TABLE{.name = "BaseMetaStruct"};

const EnumItem* EnumTable::find(std::string_view item) const {
  for (const EnumItem& known : *this)
    if (known.name == item) return &known;
  return nullptr;
}

const EnumItem* EnumTable::find(std::int32_t value) const {
  for (const EnumItem& known : *this)
    if (known.value == value) return &known;
  return nullptr;
}

const Field* RecordTable::find(std::string_view field) const {
  for (const Field& known : AllFields())
    if (known.name == field) return &known;
  return nullptr;
}

bool RecordTable::DerivesFrom(const RecordTable& other) const {
  // Tables are compared by address, not by name, so a class must have exactly one table.
  for (const RecordTable* table = this; table; table = table->base)
    if (table == &other) return true;
  return false;
}

const RecordTable* FindRecord(std::string_view name) {
  return Find(AllRecords(), &RecordTable::name, name);
}
const EnumTable* FindEnum(std::string_view name) {
  return Find(AllEnums(), &EnumTable::name, name);
}

const RecordTable* FindById(TableList<RecordTable> made, std::uint32_t class_id) {
  return Find(made, &RecordTable::class_id, class_id);
}

void ResetRecord(RecordRef record) {
  for (const Field& field : record.table->AllFields()) {
    void* at = field.in(record.at);
    if (!field.list)
      ResetValue(field, at);
    else if (field.initial.start)
      field.initial.start(at);
    else
      field.list->resize(at, 0);
  }
  // The mask is not among the fields, so the walk above leaves it alone. Clean means that the
  // defaults just set don't count as changes.
  if (record.table->IsMasked()) MaskOf(record) = FieldsMask::MakeClean(record.table->fields_count);
}

void CopyField(const Field& field, void* to, const void* from) {
  if (!field.list) return CopyValue(field, to, from);
  const std::size_t stride = field.list->stride;
  const ListOps::Span items = field.list->span(from);
  char* copy = field.list->resize(to, items.count);
  // The index counts bytes, not elements: three elements of stride 8 are copied at 0, 8 and 16.
  // The target already has the right size here, so each element is assigned over an existing one.
  for (std::size_t i = 0; i < items.count * stride; i += stride) CopyValue(field, copy + i, items.first + i);
}

void CopyRecord(RecordRef to, RecordView from) {
  // A copy onto itself must stop here, or the last step would wipe the marks of changes still to
  // be sent.
  if (to.at == from.at) return;
  // The offsets of the target's table are used on both sides, so the source must be of that class
  // or derived from it. Nothing here checks that; copy does.
  for (const Field& field : to.table->AllFields()) CopyField(field, field.in(to.at), field.in(from.at));
  if (to.table->IsMasked()) MaskOf(to) = FieldsMask::MakeClean(to.table->fields_count);
}

bool SameField(const Field& field, const void* a, const void* b) {
  if (!field.list) return SameValue(field, a, b);
  const std::size_t stride = field.list->stride;
  const ListOps::Span left = field.list->span(a), right = field.list->span(b);
  if (left.count != right.count) return false;
  for (std::size_t i = 0; i < left.count * stride; i += stride)
    if (!SameValue(field, left.first + i, right.first + i)) return false;
  return true;
}

bool SameRecord(RecordView a, RecordView b) {
  // Records of different classes differ even when one derives from the other and their common
  // fields agree.
  if (a.table != b.table) return false;
  for (const Field& field : a.table->AllFields())
    if (!SameField(field, field.in(a.at), field.in(b.at))) return false;
  return true;
}

// The record must be masked: an unmasked table has the offset -1, which points in front of the
// record.
FieldsMask& MaskOf(RecordRef record) {
  return As<FieldsMask>(static_cast<char*>(record.at) + record.table->mask_offset);
}

void MarkDirtyDeep(RecordRef record) {
  if (record.table->IsMasked()) MaskOf(record) = FieldsMask::MakeDirty(record.table->fields_count);
  // Goes on into records held by value, single or in lists, whether or not this record has a mask
  // itself. Fields of kind POLY and REF are passed over, and so are the unsaved ones.
  for (const Field& field : *record.table) {
    if (field.kind != FieldKind::RECORD) continue;
    if (!field.list) {
      MarkDirtyDeep({*field.record, field.in(record.at)});
      continue;
    }
    const ListOps::Span items = field.list->span(field.in(record.at));
    for (std::size_t i = 0; i < items.count; ++i)
      MarkDirtyDeep({*field.record, const_cast<char*>(items.first) + i * field.list->stride});
  }
}

std::int32_t BaseMetaStruct::getWritableFieldsCount() const {
  return WritableFieldsCount(*this);
}

std::int32_t WritableFieldsCount(RecordView record) {
  if (!record.table->IsMasked()) return record.table->fields_count;
  // Besides the changed fields, a record written by its mask has two leading entries, a nil and
  // the mask. One changed field thus gives 1 + 2 = 3, as in the 93 C0 91 01 00 that state_test.cpp
  // expects.
  return As<FieldsMask>(static_cast<const char*>(record.at) + record.table->mask_offset).GetDirtyFieldsCount() + 2;
}

void BaseMetaStruct::reset() {
  ResetRecord(*this);
}
void BaseMetaStruct::syncFields(const MetaSyncContext& ctx) {
  SyncRecordFields(*this, ctx);
}

void BaseMetaStruct::copyFrom(const BaseMetaStruct& other) {
  CopyRecord(*this, other);
  // CopyRecord has just cleaned the mask, so the source's marks can only be brought over after it.
  // Masked records held by value inside stay clean. The const_cast is there for MaskOf's
  // parameter; the source is only read.
  if (getTable().IsMasked()) MaskOf(*this) = MaskOf(const_cast<BaseMetaStruct&>(other));
}

void BaseMetaStruct::copy(const BaseMetaStruct& other) {
  if (!other.getTable().DerivesFrom(getTable()))
    throw Error("copy: a " + std::string(other.getTable().name) + " is no " + std::string(getTable().name));
  copyFrom(other);
}

Poly<BaseMetaStruct> BaseMetaStruct::clone() const {
  if (!getTable().create) throw Error("clone: nobody makes a " + std::string(getTable().name));
  // The table is that of the actual class, so a clone made through a base reference loses no
  // fields. The new record has an owner before the copy starts and is freed if that throws.
  Poly<BaseMetaStruct> made(getTable().create());
  made->copyFrom(*this);
  return made;
}

PolyRecord::PolyRecord(const PolyRecord& other) {
  if (!other.record_) return;
  Poly<BaseMetaStruct> copy = other.record_->clone();
  // The swap leaves the temporary empty, so its destructor doesn't delete the record just taken
  // over.
  std::swap(record_, copy.record_);
}

}  // namespace game

// Foundation of the generated records: the tables that describe them, the base of class records, and the pointer that
// owns a record of any derived class.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "records/fields_mask.h"

namespace game {

struct MetaSyncContext;
struct RecordTable;

// MetaSyncFieldOpts says how a field takes part in a pass; it is a bit set.
enum class MetaSyncFieldOpts : std::int32_t {
  NONE = 0,
  SKIP_NOT_IN_MASK = 1,  // neither written nor read
  SKIP_OPTIONAL = 2,     // skipped with a warning when it can't be read
};
constexpr MetaSyncFieldOpts operator|(MetaSyncFieldOpts a, MetaSyncFieldOpts b) {
  return MetaSyncFieldOpts(std::int32_t(a) | std::int32_t(b));
}
constexpr bool Has(MetaSyncFieldOpts opts, MetaSyncFieldOpts wanted) {
  return (std::int32_t(opts) & std::int32_t(wanted)) != 0;
}

struct EnumItem {
  std::string_view name;
  std::int32_t value;
  bool scripted = true;  // scripts know the name too
};

// EnumTable has the names and values of one enumeration, in the order of its schema.
struct EnumTable {
  std::string_view name;
  bool flags = false;
  std::uint32_t count = 0;
  const EnumItem* items = nullptr;

  const EnumItem* begin() const { return items; }
  const EnumItem* end() const { return items + count; }
  const EnumItem* find(std::string_view item) const;  // null when there is none
  const EnumItem* find(std::int32_t value) const;     // the first with that value
};

template <class E>
inline constexpr bool is_flags = false;

template <class E>
concept FlagEnum = is_flags<E>;
template <FlagEnum E>
constexpr E operator|(E a, E b) {
  return E(std::int32_t(a) | std::int32_t(b));
}
template <FlagEnum E>
constexpr E operator&(E a, E b) {
  return E(std::int32_t(a) & std::int32_t(b));
}
template <FlagEnum E>
constexpr E operator~(E a) {
  return E(~std::int32_t(a));
}
template <FlagEnum E>
constexpr E& operator|=(E& a, E b) {
  return a = a | b;
}
template <FlagEnum E>
constexpr E& operator&=(E& a, E b) {
  return a = a & b;
}

enum class FieldKind : std::uint8_t {
  STRING,
  BOOL,
  UINT8,
  UINT16,
  INT32,
  UINT32,
  INT64,
  UINT64,
  FLOAT32,
  FLOAT64,
  ENUM,
  RECORD,  // held by value
  POLY,    // a Poly, written with its class id
  REF,     // a Poly of exactly the declared class, which may be empty
};

// ListOps is what the walks need of a std::vector, whatever it holds.
struct ListOps {
  struct Span {
    const char* first;
    std::size_t count;
  };
  std::size_t stride;
  Span (*span)(const void* list);
  char* (*resize)(void* list, std::size_t count);                  // gives the first element
  void (*reorder)(void* list, const std::size_t* from) = nullptr;  // for rows: element i comes from place from[i]
};

// Field is one field of a record, or the type of each element when it is a list.
struct Field {
  std::string_view name;
  FieldKind kind = FieldKind::STRING;
  bool localised = false;
  bool always_sent = false;  // counts as changed whenever two rows are compared
  MetaSyncFieldOpts options = MetaSyncFieldOpts::NONE;
  std::uint32_t offset = 0;
  const ListOps* list = nullptr;  // null for a single value
  const RecordTable* record = nullptr;
  const EnumTable* enumeration = nullptr;
  union {
    std::int64_t integer = 0;
    double number;
    const char* text;
    void (*start)(void* list);  // fills a list that does not start empty
  } initial = {};

  void* in(void* record) const { return static_cast<char*>(record) + offset; }
  const void* in(const void* record) const { return static_cast<const char*>(record) + offset; }
};

class BaseMetaStruct;
template <class R>
class Poly;

// RecordTable describes one record: who it is and its fields, inherited ones first.
struct RecordTable {
  std::string_view name;
  std::uint32_t class_id = 0;
  std::uint16_t fields_count = 0;    // fields that travel
  std::uint16_t unsaved_fields = 0;  // fields behind them that don't
  const Field* fields = nullptr;
  const RecordTable* base = nullptr;
  BaseMetaStruct* (*create)() = nullptr;  // null for value records and abstract ones

  // Only records with a dirty mask have the fields below.
  std::int32_t mask_offset = -1;
  std::int32_t key_field = -1;       // gives getPrimaryId
  std::uint64_t primary_fields = 0;  // bit i is field i

  // The fields that travel; AllFields has the unsaved ones too.
  const Field* begin() const { return fields; }
  const Field* end() const { return fields + fields_count; }
  struct FieldRange {
    const Field* first;
    const Field* last;
    const Field* begin() const { return first; }
    const Field* end() const { return last; }
  };
  FieldRange AllFields() const { return {fields, fields + fields_count + unsaved_fields}; }
  FieldRange OwnFields() const { return {fields + (base ? base->fields_count : 0), fields + fields_count}; }
  const Field* find(std::string_view field) const;  // null when there is none
  bool IsMasked() const { return mask_offset >= 0; }
  bool DerivesFrom(const RecordTable& other) const;  // or is the same
};

// BaseMetaStruct is the base of class records. Everything it does, it does by walking the table.
class BaseMetaStruct {
 public:
  static const RecordTable TABLE;

  virtual ~BaseMetaStruct() = default;
  virtual const RecordTable& getTable() const { return TABLE; }

  std::uint32_t CLASS_ID() const { return getTable().class_id; }
  std::int32_t getFieldsCount() const { return getTable().fields_count; }
  std::int32_t getWritableFieldsCount() const;
  void reset();
  void syncFields(const MetaSyncContext& ctx);

  // Deep copies, of the fields that this class has. copyFrom takes this class or one derived from it on trust, copy
  // throws for any other.
  void copyFrom(const BaseMetaStruct& other);
  void copy(const BaseMetaStruct& other);
  Poly<BaseMetaStruct> clone() const;
};
using IMetaStruct = BaseMetaStruct;

// TableOf takes any record, class or value.
template <class R>
const RecordTable& TableOf(const R& record) {
  if constexpr (requires { record.getTable(); })
    return record.getTable();
  else
    return R::TABLE;
}
template <class R>
concept AnyRecord = requires {
  R::TABLE;
};

struct RecordView {
  template <AnyRecord R>
  RecordView(const R& record) : table(&TableOf(record)), at(&record) {}
  RecordView(const RecordTable& table, const void* at) : table(&table), at(at) {}

  const RecordTable* table;
  const void* at;
};

struct RecordRef {
  template <AnyRecord R>
  RecordRef(R& record) : table(&TableOf(record)), at(&record) {}
  RecordRef(const RecordTable& table, void* at) : table(&table), at(at) {}
  operator RecordView() const { return {*table, at}; }

  const RecordTable* table;
  void* at;
};

// These functions are the records' own operations, for any record.
void ResetRecord(RecordRef record);
void SyncRecordFields(RecordRef record, const MetaSyncContext& ctx);
void MarkDirtyDeep(RecordRef record);  // and every masked record that it holds
std::int32_t WritableFieldsCount(RecordView record);
void CopyRecord(RecordRef to, RecordView from);  // the fields of to's table, in depth; the copy's masks are clean
bool SameRecord(RecordView a, RecordView b);     // field by field, masks aside
void CopyField(const Field& field, void* to, const void* from);
bool SameField(const Field& field, const void* a, const void* b);
FieldsMask& MaskOf(RecordRef record);  // of a record that has one

template <AnyRecord R>
bool operator==(const R& a, const R& b) {
  return SameRecord(a, b);
}

// PolyRecord owns a record of some class, copies it in depth, and may be empty.
class PolyRecord {
 public:
  PolyRecord() = default;
  explicit PolyRecord(BaseMetaStruct* record) : record_(record) {}  // takes it over
  PolyRecord(const PolyRecord& other);
  PolyRecord(PolyRecord&& other) noexcept : record_(std::exchange(other.record_, nullptr)) {}
  PolyRecord& operator=(PolyRecord other) noexcept {
    std::swap(record_, other.record_);
    return *this;
  }
  ~PolyRecord() { delete record_; }

  BaseMetaStruct* record() const { return record_; }
  BaseMetaStruct* release() { return std::exchange(record_, nullptr); }  // the caller owns it
  explicit operator bool() const { return record_ != nullptr; }

 protected:
  BaseMetaStruct* record_ = nullptr;
};

template <class R>
class Poly : public PolyRecord {
 public:
  Poly() = default;
  explicit Poly(R* record) : PolyRecord(record) {}  // takes it over
  template <class Derived>
  requires std::is_base_of_v<R, Derived> Poly(Derived record) : PolyRecord(new Derived(std::move(record))) {}

  R* get() const { return static_cast<R*>(record()); }
  R& operator*() const { return *get(); }
  R* operator->() const { return get(); }

  // The record as one of a derived class, or null.
  template <class Derived>
  Derived* as() const {
    return record() && record()->getTable().DerivesFrom(Derived::TABLE) ? static_cast<Derived*>(record()) : nullptr;
  }
};

}  // namespace game

// The record codec: moves whole records, or single fields, between memory and a data reader or writer.
#pragma once

#include <exception>
#include <functional>
#include <string>

#include "records/data_io.h"
#include "records/field_type.h"
#include "records/record.h"

namespace game {

// MetaException is what the codec throws for every code that a reader or writer reports.
class MetaException : public std::exception {
 public:
  explicit MetaException(MetaIoError err) : err(err) {}
  const char* what() const noexcept override;

  MetaIoError err;
};

enum class MetaSyncContextOpts : std::int32_t {
  NONE = 0,
  USE_MASK = 1,  // records with a dirty mask travel as nil, the mask words and their dirty fields
};

// MetaFactory makes the record of a polymorphic value from its class id; it gives an empty one for an unknown id.
using MetaFactory = Poly<IMetaStruct> (*)(std::uint32_t class_id);

// MetaSyncContext is one pass over one record: the direction and what it needs. It is passed by value.
struct MetaSyncContext {
  static MetaSyncContext NewForRead(MetaFactory factory, IDataReader& reader,
                                    MetaSyncContextOpts opts = MetaSyncContextOpts::NONE) {
    return {true, &reader, nullptr, factory, opts};
  }
  static MetaSyncContext NewForWrite(IDataWriter& writer, MetaSyncContextOpts opts = MetaSyncContextOpts::NONE) {
    return {false, nullptr, &writer, nullptr, opts};
  }

  bool CanReadField(MetaSyncFieldOpts opts) const { return is_read && !Has(opts, MetaSyncFieldOpts::SKIP_NOT_IN_MASK); }
  bool CanWriteField(MetaSyncFieldOpts opts) const {
    return !is_read && !Has(opts, MetaSyncFieldOpts::SKIP_NOT_IN_MASK);
  }
  bool IsMaskUsed() const { return opts == MetaSyncContextOpts::USE_MASK; }

  bool is_read = false;
  IDataReader* reader = nullptr;
  IDataWriter* writer = nullptr;
  MetaFactory factory = nullptr;
  MetaSyncContextOpts opts = MetaSyncContextOpts::NONE;
};

class Meta {
 public:
  using LogCb = std::function<void(const std::string&)>;
  using L_TCb = std::function<std::string(const std::string&)>;
  using L_FromListCb = std::function<std::string(const std::vector<std::string>&)>;
  using L_PFromListCb = std::function<std::string(const std::vector<std::string>&, double force_n)>;
  using L_PListCheckCb = std::function<bool(const std::vector<std::string>&, const std::string& plural_mark)>;

  // A field of any type that a record may hold. Reading a record resets it first; reading a list of records replaces
  // it, any other list grows. Throws MetaException.
  template <class T>
  static void Sync(const MetaSyncContext& ctx, T& v, MetaSyncFieldOpts opts = MetaSyncFieldOpts::NONE) {
    Field field = FieldOfType<T>();
    field.options = opts;
    SyncField(ctx, field, &v);
  }
  // A record as its own array.
  static void SyncRecord(const MetaSyncContext& ctx, RecordRef record,
                         MetaSyncFieldOpts opts = MetaSyncFieldOpts::NONE);
  static void SyncField(const MetaSyncContext& ctx, const Field& field, void* at);

  // The record form that answers a code instead of throwing. A record that failed half-way keeps what was read.
  static MetaIoError SyncSafe(const MetaSyncContext& ctx, RecordRef record,
                              MetaSyncFieldOpts opts = MetaSyncFieldOpts::NONE);

  static std::int32_t getWriteFieldsCount(const MetaSyncContext& ctx, RecordView record) {
    return ctx.IsMaskUsed() ? WritableFieldsCount(record) : record.table->fields_count;
  }
  static void SetFieldDirty(FieldsMask& mask, int field) { mask.SetMask(field, true); }
  static void ensure(MetaIoError code) {
    if (code != MetaIoError::NONE) [[unlikely]]
      throw MetaException(code);
  }

  // I18NPick gives the translated text: the single one where there is one, else what the list says.
  static std::string I18NPick(const std::string& raw_val, const std::vector<std::string>& list_val,
                              const std::string& plural_marker, double pluralize_for_n);

  static void DefaultLog(const std::string&) {}

  // The log functions are set once at start-up, before the first record is read.
  static LogCb LogError;
  static LogCb LogWarn;
  static LogCb LogDebug;

  // The localisation sets L_T.
  static L_TCb L_T;
  static L_FromListCb L_FromList;
  static L_PFromListCb L_Pluralize;
  static L_PListCheckCb L_IsPlural;
};

// BitfieldsContext tells for each field of a record in turn whether it takes part in the pass.
class BitfieldsContext {
 public:
  BitfieldsContext(RecordView record, bool use_mask);

  // Covers is false for a mask that was never made for the record: its count would not match what is written.
  bool Covers(const RecordTable& table) const { return !use_mask || fields_mask.FIELDS_AMOUNT == table.fields_count; }

  template <class Writer>
  void WriteMaskHeader(Writer& writer) const;
  template <class Reader>
  void ReadMaskHeader(Reader& reader);

  MetaSyncFieldOpts GetNextOpts() {
    ++curr_field_idx;
    return use_mask ? GetCurrentOpts() : MetaSyncFieldOpts::NONE;
  }
  MetaSyncFieldOpts GetCurrentOpts() const;

  const bool use_mask;

 private:
  std::int32_t curr_field_idx = -1;
  FieldsMask fields_mask;
};

}  // namespace game

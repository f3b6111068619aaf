/*
 * Moves records to and from a MetaSyncContext by walking their field tables, so no record needs
 * code of its own. The Meta entry points pick reading or writing, and Read and Write choose
 * between the direct MessagePack classes and the virtual interfaces. RecordReader and RecordWriter
 * then take the fields in table order, which is the format: values carry no names. A masked record
 * sends its mask first and then its dirty fields. Errors travel as exceptions up to SyncSafe,
 * which turns them into codes.
 */
#include "records/meta.h"

#include <algorithm>
#include <cstring>

#include "engine/base/error.h"
#include "records/meta_error_names.h"
#include "records/msgpack.h"

namespace game {
namespace {

// Copies the bytes, so a field may be read as another type of its size, a bool as std::uint8_t or
// an enum as std::int32_t, without breaking the aliasing rules.
template <class T>
T Load(const void* at) {
  T v;
  std::memcpy(&v, at, sizeof v);
  return v;
}

// T sets how many bytes are overwritten, so it must have the size of the field.
template <class T>
void Store(void* at, T v) {
  std::memcpy(at, &v, sizeof v);
}

// ---- writing, once for the plain encoder and once for any other writer

template <class Writer>
class RecordWriter {
 public:
  RecordWriter(Writer& out, const MetaSyncContext& ctx) : out(out), use_mask(ctx.IsMaskUsed()) {}

  // The count in the header has to agree with what WriteFields puts out. With masks in use it
  // depends on the record's dirty fields, otherwise it is the table's full count.
  void WriteRecord(RecordView record) {
    Meta::ensure(out.BeginContainer(use_mask ? WritableFieldsCount(record) : record.table->fields_count));
    WriteFields(record);
    Meta::ensure(out.EndContainer());
  }

  // Writes no array header; the caller has opened an array with the right count.
  void WriteFields(RecordView record) {
    if (use_mask && record.table->IsMasked()) return WriteDirtyFields(record);
    const Field* end = record.table->end();
    for (const Field* field = record.table->begin(); field != end; ++field) {
      if constexpr (std::is_same_v<Writer, MsgPackEncoder>) field = WriteNumbers(field, end, record.at);
      // WriteNumbers may have used up the table, and field must not be followed then.
      if (field == end) break;
      WriteField(*field, field->in(record.at));
    }
  }

  void WriteField(const Field& field, const void* at) {
    if (!field.list) return WriteValue(field, at);
    const ListOps::Span items = field.list->span(at);
    // The container header takes a signed 32-bit count, and a larger one would be cut by the cast
    // below.
    if (items.count > INT32_MAX) throw Error("a list of too many items can't be written");
    Meta::ensure(out.BeginContainer(std::int32_t(items.count)));
    // The items' type isn't known here, so the walk goes by bytes, one stride at a time.
    const char* item = items.first;
    if (field.kind == FieldKind::RECORD) {
      for (std::size_t i = 0; i < items.count; ++i, item += field.list->stride) WriteRecord({*field.record, item});
    } else {
      for (std::size_t i = 0; i < items.count; ++i, item += field.list->stride) WriteValue(field, item);
    }
    Meta::ensure(out.EndContainer());
  }

 private:
  void WriteDirtyFields(RecordView record) {
    BitfieldsContext mask(record, true);
    // Checked before any output: a mask too short for the table can't say which fields are meant.
    if (!mask.Covers(*record.table)) throw MetaException(MetaIoError::NO_SPACE_LEFT_IN_ARRAY);
    mask.WriteMaskHeader(out);
    // The mask is asked once for each field, also for those left out, to keep its index in step
    // with the table.
    for (const Field& field : *record.table)
      if (!Has(mask.GetNextOpts(), MetaSyncFieldOpts::SKIP_NOT_IN_MASK)) WriteField(field, field.in(record.at));
  }

  // A shortcut for the numbers that follow one another, which keeps the place to write to at hand. Gives the
  // first field that is none.
  const Field* WriteNumbers(const Field* field, const Field* end, const void* record) {
    // Asks once for the longest run possible, the rest of the table, so the Put calls below need
    // no check of their own.
    char* to = out.room(end - field);
    for (; field != end && !field->list; ++field) {
      const void* at = field->in(record);
      if (field->kind == FieldKind::UINT32) {  // by far the most frequent kind
        to = out.PutUnsigned(to, Load<std::uint32_t>(at));
        continue;
      }
      switch (field->kind) {
        case FieldKind::BOOL: to = out.PutByte(to, Load<std::uint8_t>(at) ? 0xC3 : 0xC2); break;
        case FieldKind::UINT8: to = out.PutUnsigned(to, Load<std::uint8_t>(at)); break;
        case FieldKind::UINT16: to = out.PutUnsigned(to, Load<std::uint16_t>(at)); break;
        case FieldKind::ENUM:
        case FieldKind::INT32: to = out.PutSigned(to, Load<std::int32_t>(at)); break;
        case FieldKind::INT64: to = out.PutSigned(to, Load<std::int64_t>(at)); break;
        case FieldKind::UINT64: to = out.PutUnsigned(to, Load<std::uint64_t>(at)); break;
        case FieldKind::FLOAT32: to = out.PutFloat(to, Load<float>(at)); break;
        case FieldKind::FLOAT64: to = out.PutDouble(to, Load<double>(at)); break;
        // The place has to be handed back before the general path writes this field, or the
        // numbers put so far would be lost.
        default: out.wrote(to); return field;
      }
    }
    out.wrote(to);
    return field;
  }

  // Turns the writer's codes into exceptions in one place. The record kinds throw by themselves,
  // hence the NONE after the comma. A kind not listed ends as GENERIC.
  void WriteValue(const Field& field, const void* at) {
    Meta::ensure([&] {
      switch (field.kind) {
        case FieldKind::STRING: return out.WriteString(*static_cast<const std::string*>(at));
        case FieldKind::BOOL: return out.WriteBool(Load<std::uint8_t>(at) != 0);
        case FieldKind::UINT8: return out.WriteU8(Load<std::uint8_t>(at));
        case FieldKind::UINT16: return out.WriteU16(Load<std::uint16_t>(at));
        case FieldKind::ENUM:
        case FieldKind::INT32: return out.WriteI32(Load<std::int32_t>(at));
        case FieldKind::UINT32: return out.WriteU32(Load<std::uint32_t>(at));
        case FieldKind::INT64: return out.WriteI64(Load<std::int64_t>(at));
        case FieldKind::UINT64: return out.WriteU64(Load<std::uint64_t>(at));
        case FieldKind::FLOAT32: return out.WriteFloat(Load<float>(at));
        case FieldKind::FLOAT64: return out.WriteDouble(Load<double>(at));
        case FieldKind::RECORD: return WriteRecord({*field.record, at}), MetaIoError::NONE;
        case FieldKind::POLY: return WritePoly(held(field, at)), MetaIoError::NONE;
        case FieldKind::REF: return WriteRecord(held(field, at)), MetaIoError::NONE;
      }
      return MetaIoError::GENERIC;
    }());
  }

  // The format has no mark for an empty holder, so a null record is an error that names the field
  // and the expected type.
  static const BaseMetaStruct& held(const Field& field, const void* at) {
    const BaseMetaStruct* record = static_cast<const PolyRecord*>(at)->record();
    if (!record) throw Error(std::string(field.name) + " holds no " + std::string(field.record->name));
    return *record;
  }

  // The class id goes before the fields, and counts with all of them: a masked record can't travel like this.
  void WritePoly(const BaseMetaStruct& record) {
    if (use_mask && record.getTable().IsMasked()) throw MetaException(MetaIoError::HAS_LEFT_SPACE);
    // A record with 5 fields opens an array of 6, the first item being the class id.
    Meta::ensure(out.BeginContainer(record.getFieldsCount() + 1));
    Meta::ensure(out.WriteU32(record.CLASS_ID()));
    WriteFields(record);
    Meta::ensure(out.EndContainer());
  }

  Writer& out;
  const bool use_mask;
};

// ---- reading, likewise

template <class Reader>
class RecordReader {
 public:
  RecordReader(Reader& in, const MetaSyncContext& ctx) : in(in), factory(ctx.factory), use_mask(ctx.IsMaskUsed()) {}

  // The reset comes after the header was read. An optional record that is missing therefore keeps
  // its present contents, and one that is there starts from its defaults.
  void ReadRecord(RecordRef record, bool optional) {
    if (!begins(optional, "Skipping optional struct field")) return;
    ResetRecord(record);
    ReadFields(record);
    Meta::ensure(in.EndContainer());
  }

  // ReadFields reads into a record that holds its defaults.
  void ReadFields(RecordRef record) {
    if (use_mask && record.table->IsMasked()) return ReadDirtyFields(record);
    const Field* end = record.table->end();
    for (const Field* field = record.table->begin(); field != end; ++field) {
      if constexpr (std::is_same_v<Reader, MsgPackDataReader>) field = ReadNumbers(field, end, record.at);
      if (field == end) break;
      ReadField(*field, field->in(record.at));
    }
  }

  // SKIP_OPTIONAL covers a failed header or scalar. Once a list or record has begun, an error
  // inside it is thrown even if the field is optional. ReadPoly takes no such option.
  void ReadField(const Field& field, void* at) {
    const bool optional = Has(field.options, MetaSyncFieldOpts::SKIP_OPTIONAL);
    if (field.list) {
      if (begins(optional, "Skipping optional array field")) ReadList(field, at);
    } else if (field.kind == FieldKind::RECORD || field.kind == FieldKind::REF) {
      if (begins(optional, "Skipping optional struct field")) ReadHeld(field, at);
    } else if (field.kind == FieldKind::POLY) {
      ReadPoly(field, *static_cast<PolyRecord*>(at));
    } else {
      checkRead(ReadScalar(field, at), optional, "Skipping optional field");
    }
  }

 private:
  void ReadDirtyFields(RecordRef record) {
    // Takes the size from the record's own mask; ReadMaskHeader then replaces the words with those
    // from the data. Fields outside the mask keep their values.
    BitfieldsContext mask(record, true);
    mask.ReadMaskHeader(in);
    for (const Field& field : *record.table)
      if (!Has(mask.GetNextOpts(), MetaSyncFieldOpts::SKIP_NOT_IN_MASK)) ReadField(field, field.in(record.at));
  }

  // ReadNumbers works as RecordWriter::WriteNumbers does. It gives the first field that needs more care.
  const Field* ReadNumbers(const Field* field, const Field* end, void* record) {
    // Works on a copy of the reading place; the reader itself moves at MoveTo below.
    MsgPackDataReader::Place place = in.place();
    std::uint64_t bits = 0;
    for (; field != end && !field->list; ++field) {
      void* at = field->in(record);
      bool taken = false;
      switch (field->kind) {
        case FieldKind::BOOL: taken = place.TakeBool(*static_cast<bool*>(at)); break;
        case FieldKind::FLOAT32: taken = place.TakeFloat(*static_cast<float*>(at)); break;
        case FieldKind::UINT8:
          if ((taken = place.TakeInteger(bits))) Store(at, std::uint8_t(bits));
          break;
        case FieldKind::UINT16:
          if ((taken = place.TakeInteger(bits))) Store(at, std::uint16_t(bits));
          break;
        case FieldKind::ENUM:
        case FieldKind::INT32:
        case FieldKind::UINT32:
          // The same 32 bits serve signed and unsigned fields: -1 arrives with all bits set, is
          // stored as 0xFFFFFFFF, and reads as -1 from a std::int32_t.
          if ((taken = place.TakeInteger(bits))) Store(at, std::uint32_t(bits));
          break;
        case FieldKind::INT64:
        case FieldKind::UINT64:
          if ((taken = place.TakeInteger(bits))) Store(at, bits);
          break;
        default: break;
      }
      // Ends the run without judging the failure. ReadField tries this field again and decides
      // between an error and a skipped option.
      if (!taken) break;
    }
    in.MoveTo(place);
    return field;
  }

  // checkRead answers false when an optional field is passed over.
  static bool checkRead(MetaIoError code, bool optional, const char* skipping) {
    if (code == MetaIoError::NONE) [[likely]]
      return true;
    if (!optional) throw MetaException(code);
    Meta::LogWarn(skipping);
    return false;
  }
  bool begins(bool optional, const char* skipping) { return checkRead(in.BeginContainer(), optional, skipping); }

  // Returns the code and doesn't throw, since only the caller knows if the field is optional.
  MetaIoError ReadScalar(const Field& field, void* at) {
    switch (field.kind) {
      case FieldKind::STRING: return in.ReadString(*static_cast<std::string*>(at));
      case FieldKind::BOOL: return ReadNumber(&Reader::ReadBool, at);
      case FieldKind::UINT8: return ReadNumber(&Reader::ReadU8, at);
      case FieldKind::UINT16: return ReadNumber(&Reader::ReadU16, at);
      case FieldKind::ENUM:
      case FieldKind::INT32: return ReadNumber(&Reader::ReadI32, at);
      case FieldKind::UINT32: return ReadNumber(&Reader::ReadU32, at);
      case FieldKind::INT64: return ReadNumber(&Reader::ReadI64, at);
      case FieldKind::UINT64: return ReadNumber(&Reader::ReadU64, at);
      case FieldKind::FLOAT32: return ReadNumber(&Reader::ReadFloat, at);
      case FieldKind::FLOAT64: return ReadNumber(&Reader::ReadDouble, at);
      default: return MetaIoError::GENERIC;
    }
  }

  // A reader gives 0 for a number that it can't read. The field then keeps its default: an entry or a save from before
  // an optional field came has it as if it were new.
  template <class T>
  MetaIoError ReadNumber(MetaIoError (Reader::*read)(T&), void* at) {
    T v{};
    const MetaIoError code = (in.*read)(v);
    if (code == MetaIoError::NONE) Store(at, v);
    return code;
  }

  // ReadHeld begins behind the header of the record's array.
  void ReadHeld(const Field& field, void* at) {
    if (field.kind == FieldKind::REF) {
      PolyRecord& held = *static_cast<PolyRecord*>(at);
      // A new record is made, so nothing of the old one shows through. The address is taken after
      // the assignment, as the holder owns the record from then on. No class id is read: the
      // field's table fixes the type.
      held = PolyRecord(field.record->create());
      at = held.record();
    }
    ReadFields({*field.record, at});
    Meta::ensure(in.EndContainer());
  }

  // The list grows with the items that really come, whatever count its header promises.
  void ReadList(const Field& field, void* list) {
    std::int32_t announced = 0;
    Meta::ensure(in.GetContainerSize(announced));
    const std::size_t stride = field.list->stride;
    // Records replace what the list held, other items are added behind it: 3 numbers in the list
    // and 2 in the data make 5.
    const bool replaced = field.kind == FieldKind::RECORD;
    const std::size_t before = replaced ? 0 : field.list->span(list).count;
    const std::size_t count = before + announced;
    // With a stride of 4 the first step is 65536 / 4 = 16384 items. For a promised 1000000 the
    // list grows to 16384, 65536, 262144 and then 1000000, and stops earlier if the data ends. The
    // 1 is for items larger than FIRST_BYTES.
    std::size_t made = std::min(count, before + std::max<std::size_t>(FIRST_BYTES / stride, 1));
    // Emptied first, so that the next resize makes fresh items with their defaults and doesn't
    // keep old ones.
    if (replaced) field.list->resize(list, 0);
    char* items = field.list->resize(list, made);
    std::size_t done = before;
    try {
      for (; done < count; ++done) {
        if (done == made) {
          made = std::min(count, made * 4);
          // Growing may move the list's memory, so the pointer is taken anew.
          items = field.list->resize(list, made);
        }
        ReadItem(field, items + done * stride);
      }
    } catch (...) {
      // Leaves the items that were read whole and drops the failed one with the unused rest.
      field.list->resize(list, done);
      throw;
    }
    Meta::ensure(in.EndContainer());
  }
  static constexpr std::size_t FIRST_BYTES = 64 * 1024;

  void ReadItem(const Field& field, void* at) {
    if (field.kind == FieldKind::RECORD) {
      Meta::ensure(in.BeginContainer());
      ReadHeld(field, at);
    } else if (field.kind == FieldKind::POLY) {
      ReadPoly(field, *static_cast<PolyRecord*>(at));
    } else {
      Meta::ensure(ReadScalar(field, at));
    }
  }

  void ReadPoly(const Field& field, PolyRecord& poly) {
    std::uint32_t class_id = 0;
    Meta::ensure(in.BeginContainer());
    Meta::ensure(in.ReadU32(class_id));
    // Without a factory the holder stays empty, which ends in the same error as an unknown class
    // id.
    Poly<IMetaStruct> made = factory ? factory(class_id) : Poly<IMetaStruct>();
    if (!made) {
      Meta::LogError("Could not create struct: " + std::to_string(class_id));
      throw MetaException(MetaIoError::TYPE_DONT_MATCH);
    }
    // Checked before the fields are read, so a record of a foreign class can't get into the
    // holder.
    if (!made->getTable().DerivesFrom(*field.record))
      throw Error("a " + std::string(made->getTable().name) + " is no " + std::string(field.record->name));
    ReadFields(*made);
    Meta::ensure(in.EndContainer());
    // Assigned last: if anything above throws, poly still holds its old record.
    poly = std::move(made);
  }

  Reader& in;
  const MetaFactory factory;
  const bool use_mask;
};

// Where the MessagePack classes stand behind the interfaces, the pass runs on them directly, past the virtual
// calls.
template <class Pass>
void Read(const MetaSyncContext& ctx, Pass pass) {
  if (auto* reader = dynamic_cast<MsgPackDataReader*>(ctx.reader))
    pass(RecordReader(*reader, ctx));
  else
    pass(RecordReader(*ctx.reader, ctx));
}

// items is what the pass adds to the innermost open array.
template <class Pass>
void Write(const MetaSyncContext& ctx, std::int32_t items, Pass pass) {
  if (auto* writer = dynamic_cast<MsgPackDataWriter*>(ctx.writer)) {
    // The pass writes to io, past the writer's own counting, so the items are taken off the open
    // array here.
    for (; items > 0; --items) Meta::ensure(writer->decSpace());
    pass(RecordWriter(writer->io, ctx));
  } else {
    pass(RecordWriter(*ctx.writer, ctx));
  }
}

}  // namespace

const char* MetaException::what() const noexcept {
  const char* name = KnownNameOf(err);
  return name ? name : "unknown MetaIoError";
}

Meta::LogCb Meta::LogError = Meta::DefaultLog;
Meta::LogCb Meta::LogWarn = Meta::DefaultLog;
Meta::LogCb Meta::LogDebug = Meta::DefaultLog;
// The text callbacks start out empty, unlike the log ones. I18NPick tests L_T alone, so the other
// three have to be set along with it.
Meta::L_TCb Meta::L_T;
Meta::L_FromListCb Meta::L_FromList;
Meta::L_PFromListCb Meta::L_Pluralize;
Meta::L_PListCheckCb Meta::L_IsPlural;

// The parameter hides the member of the same name, hence this->use_mask: the mask is read only if
// the table has one. It is a copy, so what ReadMaskHeader does leaves the record's own mask as it
// was.
BitfieldsContext::BitfieldsContext(RecordView record, bool use_mask) : use_mask(use_mask && record.table->IsMasked()) {
  if (this->use_mask)
    fields_mask = *reinterpret_cast<const FieldsMask*>(static_cast<const char*>(record.at) + record.table->mask_offset);
}

MetaSyncFieldOpts BitfieldsContext::GetCurrentOpts() const {
  // Without a mask, or with an index outside it, the field is treated as wanted.
  if (!use_mask || curr_field_idx < 0 || curr_field_idx >= fields_mask.FIELDS_AMOUNT) return MetaSyncFieldOpts::NONE;
  return fields_mask.IsDirty(curr_field_idx) ? MetaSyncFieldOpts::NONE : MetaSyncFieldOpts::SKIP_NOT_IN_MASK;
}

// Puts a nil and then an array of 64-bit words before the fields; two words go out as nil and an
// array of 2. Without a mask nothing is written, so the reader must agree on its use.
template <class Writer>
void BitfieldsContext::WriteMaskHeader(Writer& writer) const {
  if (!use_mask) return;
  Meta::ensure(writer.WriteNil());
  Meta::ensure(writer.BeginContainer(fields_mask.items.Count));
  for (int i = 0; i < fields_mask.items.Count; ++i) Meta::ensure(writer.WriteU64(fields_mask.items[i]));
  Meta::ensure(writer.EndContainer());
}

template <class Reader>
void BitfieldsContext::ReadMaskHeader(Reader& reader) {
  if (!use_mask) return;
  Meta::ensure(reader.ReadNil());
  // The words taken over from the record must go first, or the new ones would land behind them.
  fields_mask.items.Clear();
  std::int32_t words = 0;
  Meta::ensure(reader.BeginContainer());
  Meta::ensure(reader.GetContainerSize(words));
  for (std::int32_t i = 0; i < words; ++i) {
    std::uint64_t word = 0;
    Meta::ensure(reader.ReadU64(word));
    fields_mask.items.Add(word);
  }
  Meta::ensure(reader.EndContainer());
}

// For fields that go straight into an array the caller has opened, so the space they take is their
// full count, where SyncRecord takes 1.
void SyncRecordFields(RecordRef record, const MetaSyncContext& ctx) {
  if (ctx.is_read)
    Read(ctx, [&](auto reader) { reader.ReadFields(record); });
  else
    Write(ctx, Meta::getWriteFieldsCount(ctx, record), [&](auto writer) { writer.WriteFields(record); });
}

void Meta::SyncRecord(const MetaSyncContext& ctx, RecordRef record, MetaSyncFieldOpts opts) {
  const bool optional = Has(opts, MetaSyncFieldOpts::SKIP_OPTIONAL);
  if (ctx.CanReadField(opts)) Read(ctx, [&](auto reader) { reader.ReadRecord(record, optional); });
  if (ctx.CanWriteField(opts)) Write(ctx, 1, [&](auto writer) { writer.WriteRecord(record); });
}

void Meta::SyncField(const MetaSyncContext& ctx, const Field& field, void* at) {
  // A single record goes by way of SyncRecord, which resets it before reading; ReadField would
  // read over what it holds.
  if (!field.list && field.kind == FieldKind::RECORD) return SyncRecord(ctx, {*field.record, at}, field.options);
  if (ctx.CanReadField(field.options)) Read(ctx, [&](auto reader) { reader.ReadField(field, at); });
  if (ctx.CanWriteField(field.options)) Write(ctx, 1, [&](auto writer) { writer.WriteField(field, at); });
}

// Reports and returns errors instead of throwing. After a failed read the record may be partly
// filled, as nothing is rolled back.
MetaIoError Meta::SyncSafe(const MetaSyncContext& ctx, RecordRef record, MetaSyncFieldOpts opts) {
  const auto failed = [&](const std::exception& error, MetaIoError code) {
    LogError(std::string(error.what()) + " " + (ctx.is_read ? "while reading a " : "while writing a ") +
             std::string(record.table->name));
    return code;
  };
  try {
    SyncRecord(ctx, record, opts);
    // MetaException has to be caught first: it is a std::exception too, and the second handler
    // would lose its code.
    return MetaIoError::NONE;
  } catch (const MetaException& error) {
    return failed(error, error.err);
  } catch (const std::exception& error) {
    return failed(error, MetaIoError::GENERIC);
  }
}

std::string Meta::I18NPick(const std::string& raw_val, const std::vector<std::string>& list_val,
                           const std::string& plural_marker, double pluralize_for_n) {
  if (!L_T) return raw_val;  // no language is loaded yet
  // A filled single text wins over the list.
  if (!raw_val.empty()) return L_T(raw_val);
  // The count matters for plural lists only; L_FromList isn't given it.
  return L_IsPlural(list_val, plural_marker) ? L_Pluralize(list_val, pluralize_for_n) : L_FromList(list_val);
}

}  // namespace game

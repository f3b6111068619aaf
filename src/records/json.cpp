/*
 * Converts records to JSON and back by walking their field tables, which tell each field's kind
 * and where it lies. WriteRecord and WriteValue call each other for nested records; ReadRecord,
 * ReadValue and ReadPoly mirror this. Lists are handled in the record functions, so the value
 * functions see one item at a time. What doesn't fit while reading is thrown, gains the names of
 * the fields around it on the way up, and ends in FromJson.
 */
#include "records/json.h"

#include <cmath>
#include <nlohmann/json.hpp>

#include "core/coding/crc32.h"
#include "engine/base/error.h"
#include "records/registry.h"

namespace game {
namespace {

using Json = nlohmann::ordered_json;

constexpr const char* CLASS = "class";
// Bounds the recursion of ReadRecord, and so the stack that nested records can use: 200 levels
// below the outermost record are read, the next one is refused.
constexpr int MAX_DEPTH = 200;

// ---- writing

Json WriteRecord(RecordView record, Json object = Json::object());

Json WriteValue(const Field& field, const void* at) {
  switch (field.kind) {
    case FieldKind::STRING: return *static_cast<const std::string*>(at);
    case FieldKind::BOOL: return *static_cast<const bool*>(at);
    case FieldKind::UINT8: return *static_cast<const std::uint8_t*>(at);
    case FieldKind::UINT16: return *static_cast<const std::uint16_t*>(at);
    case FieldKind::ENUM:
    case FieldKind::INT32: return *static_cast<const std::int32_t*>(at);
    case FieldKind::UINT32: return *static_cast<const std::uint32_t*>(at);
    case FieldKind::INT64: return *static_cast<const std::int64_t*>(at);
    case FieldKind::UINT64: return *static_cast<const std::uint64_t*>(at);
    case FieldKind::FLOAT32: return *static_cast<const float*>(at);
    case FieldKind::FLOAT64: return *static_cast<const double*>(at);
    case FieldKind::RECORD: return WriteRecord({*field.record, at});
    case FieldKind::REF:
    case FieldKind::POLY: {
      const BaseMetaStruct* held = static_cast<const PolyRecord*>(at)->record();
      // An empty holder is written as null, which ReadPoly turns back into an empty one. A REF
      // leaves out the class, and ReadPoly then takes the field's own.
      if (!held) return nullptr;
      return WriteRecord(*held, field.kind == FieldKind::POLY ? Json{{CLASS, held->getTable().name}} : Json::object());
    }
  }
  return nullptr;
}

Json WriteRecord(RecordView record, Json object) {
  for (const Field& field : *record.table) {
    // The reference is valid only until the next key is added, since ordered_json keeps its
    // members in a vector.
    Json& value = object[std::string(field.name)];
    if (!field.list) {
      value = WriteValue(field, field.in(record.at));
      continue;
    }
    // Makes an empty list come out as [] and not as null, which ReadRecord would refuse.
    value = Json::array();
    const ListOps::Span items = field.list->span(field.in(record.at));
    for (std::size_t i = 0; i < items.count; ++i)
      value.push_back(WriteValue(field, items.first + i * field.list->stride));
  }
  return object;
}

// ---- reading; what doesn't fit is thrown as an Error and answered by FromJson

std::int64_t ItemsByName(const EnumTable& enumeration, std::string_view names) {
  std::int64_t value = 0;
  // For "A|B" the first pass looks up A and drops two characters; the second finds no bar, looks
  // up B and ends the loop.
  for (std::size_t end = 0; end != names.npos; names.remove_prefix(end == names.npos ? 0 : end + 1)) {
    end = names.find('|');
    const EnumItem* item = enumeration.find(names.substr(0, end));
    if (!item) throw Error(std::string(enumeration.name) + " has no " + std::string(names.substr(0, end)));
    value |= item->value;
  }
  return value;
}

template <class Integer>
Integer ReadInteger(const Field& field, const Json& value) {
  if (value.is_string()) {
    const std::string& text = value.get_ref<const std::string&>();
    // The id is the checksum of the path with ".conf.js" added, without its top four bits:
    // "@m3/chips/red" hashes "m3/chips/red.conf.js". It is at most 268,435,455, so it is never
    // negative as a 32-bit integer.
    if (text.starts_with('@')) return Integer(Crc32::Compute(text.substr(1) + ".conf.js") & 0x0FFFFFFF);
    if (field.enumeration) return Integer(ItemsByName(*field.enumeration, text));
  }
  if (value.is_number_unsigned() && std::in_range<Integer>(value.get<std::uint64_t>())) return value.get<Integer>();
  // is_number_integer is also true for unsigned numbers. Without the second test,
  // 18446744073709551615 would be read as -1 and accepted by an INT64 field.
  if (value.is_number_integer() && !value.is_number_unsigned() && std::in_range<Integer>(value.get<std::int64_t>()))
    return value.get<Integer>();
  throw Error("no such number: " + value.dump());
}

void ReadRecord(RecordRef record, const Json& object, int depth);

void ReadPoly(const Field& field, const Json& value, PolyRecord& held, int depth) {
  if (value.is_null()) return void(held = PolyRecord());
  const RecordTable* type = field.record;
  if (const auto name = value.find(CLASS); name != value.end() && *name != type->name)
    type = FindRecord(name->get<std::string>());
  // A named class must be one that can be created and must derive from the field's class, since
  // the holder's users count on that type.
  if (!type || !type->create || !type->DerivesFrom(*field.record)) throw Error("no such class");
  held = PolyRecord(type->create());
  ReadRecord(*held.record(), value, depth);
}

void ReadValue(const Field& field, const Json& value, void* at, int depth) {
  switch (field.kind) {
    case FieldKind::STRING: *static_cast<std::string*>(at) = value.get<std::string>(); break;
    case FieldKind::BOOL: *static_cast<bool*>(at) = value.get<bool>(); break;
    case FieldKind::UINT8: *static_cast<std::uint8_t*>(at) = ReadInteger<std::uint8_t>(field, value); break;
    case FieldKind::UINT16: *static_cast<std::uint16_t*>(at) = ReadInteger<std::uint16_t>(field, value); break;
    case FieldKind::ENUM:
    case FieldKind::INT32: *static_cast<std::int32_t*>(at) = ReadInteger<std::int32_t>(field, value); break;
    case FieldKind::UINT32: *static_cast<std::uint32_t*>(at) = ReadInteger<std::uint32_t>(field, value); break;
    case FieldKind::INT64: *static_cast<std::int64_t*>(at) = ReadInteger<std::int64_t>(field, value); break;
    case FieldKind::UINT64: *static_cast<std::uint64_t*>(at) = ReadInteger<std::uint64_t>(field, value); break;
    case FieldKind::FLOAT32: *static_cast<float*>(at) = value.get<float>(); break;
    case FieldKind::FLOAT64: *static_cast<double*>(at) = value.get<double>(); break;
    case FieldKind::RECORD: ReadRecord({*field.record, at}, value, depth); break;
    case FieldKind::REF:
    case FieldKind::POLY: ReadPoly(field, value, *static_cast<PolyRecord*>(at), depth); break;
  }
}

// ReadRecord reads into a record that holds its defaults.
void ReadRecord(RecordRef record, const Json& object, int depth) {
  if (!object.is_object()) throw Error("no object: " + object.dump().substr(0, 40));
  if (depth > MAX_DEPTH) throw Error("nested too deeply");
  for (const Field& field : *record.table) {
    const auto value = object.find(field.name);
    if (value == object.end()) continue;
    try {
      if (!field.list) {
        ReadValue(field, *value, field.in(record.at), depth + 1);
        continue;
      }
      if (!value->is_array()) throw Error("no list");
      // Emptying first makes every element new, so that none keeps values from a list that the
      // defaults had filled.
      field.list->resize(field.in(record.at), 0);
      char* item = field.list->resize(field.in(record.at), value->size());
      for (const Json& element : *value) {
        ReadValue(field, element, item, depth + 1);
        item += field.list->stride;
      }
    } catch (const std::exception& error) {
      throw Error(std::string(field.name) + ": " + error.what());
    }
  }
}

}  // namespace

std::string ToJson(RecordView record) {
  // Bytes that aren't valid UTF-8 become the replacement character; by default dump would throw.
  return WriteRecord(record).dump(-1, ' ', false, Json::error_handler_t::replace);
}

bool FromJson(RecordRef record, std::string_view text, std::string& error) {
  try {
    // The text is parsed before the reset, so a syntax error leaves the record as it was. A later
    // failure leaves it partly filled.
    const Json object = Json::parse(text);
    ResetRecord(record);
    ReadRecord(record, object, 0);
    return true;
  } catch (const std::exception& failure) {
    error = failure.what();
    return false;
  }
}

}  // namespace game

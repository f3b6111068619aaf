// Every generated record and enumeration, by name and by class id.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

#include "records/record.h"

namespace game {

template <class Table>
struct TableList {
  const Table* const* first = nullptr;
  std::size_t count = 0;

  const Table* const* begin() const { return first; }
  const Table* const* end() const { return first + count; }
};

// AllRecords and AllEnums are in the order of their names.
TableList<RecordTable> AllRecords();
TableList<EnumTable> AllEnums();

const RecordTable* FindRecord(std::string_view name);  // null when there is none
const EnumTable* FindEnum(std::string_view name);

// FieldLimits is what a schema says of the content that a field may have, with the words that docs/records.md lists.
struct FieldLimits {
  const RecordTable* record = nullptr;  // that the field is from, or one that derives from it
  std::string_view field;
  std::int64_t least = INT64_MIN, most = INT64_MAX;
  const RecordTable* names = nullptr;
  std::optional<std::string_view> distinct = {}, rising = {};  // by this field of the entries; by themselves with ""
};
std::span<const FieldLimits> AllLimits();

// The classes that one factory makes, in the order of their class ids; none for an unknown factory.
TableList<RecordTable> RecordsMadeBy(std::string_view factory);
const RecordTable* FindById(TableList<RecordTable> made, std::uint32_t class_id);

}  // namespace game

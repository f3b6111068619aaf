// What people write into a record's source, made into what the records' reader takes: names of entries and of
// script functions become ids.
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "records/record.h"
#include "source.h"

namespace game {

class RecordSpelling {
 public:
  explicit RecordSpelling(const std::map<std::string, std::uint32_t>& ids) : ids(ids) {}

  // Throws an Error for a field that the record lacks and for the name of an entry that isn't there.
  void Resolve(const RecordTable& table, Json& object);

  std::vector<std::string> texts;  // those that players read

 private:
  void ResolveValue(const Field& field, Json& value);

  const std::map<std::string, std::uint32_t>& ids;
};

}  // namespace game

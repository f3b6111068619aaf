// Records as JSON: objects whose keys are the field names. For files that people or other programs write.
#pragma once

#include <string>
#include <string_view>

#include "records/record.h"

namespace game {

// ToJson writes compactly, every field in the order of its record. Enumerations are numbers; a record of a polymorphic
// field starts with "class", its class's name.
std::string ToJson(RecordView record);

// FromJson starts from the defaults; fields that the text leaves out keep them and keys that the record lacks are
// ignored. An integer may also be an item of its enumeration by name ("A|B" for flags) or an "@" name that stands for
// its entry's id. The answer is false when the text doesn't fit the record, with the reason.
bool FromJson(RecordRef record, std::string_view text, std::string& error);

}  // namespace game

// Enumeration values and their names, for any enumeration of the schemas.
#pragma once

#include "engine/base/error.h"
#include "records/record.h"

namespace game {

// ParseEnum takes a value's name, exactly as the schema writes it, and throws for any other text.
template <class E>
E ParseEnum(std::string_view name) {
  const EnumTable& table = TableOf(E());
  if (const EnumItem* item = table.find(name)) return E(item->value);
  throw Error(std::string(table.name) + " has no value " + std::string(name));
}

// ToEnumName gives an empty text for a value without a name.
template <class E>
std::string_view ToEnumName(std::int32_t value) {
  const EnumItem* item = TableOf(E()).find(value);
  return item ? item->name : std::string_view();
}

}  // namespace game

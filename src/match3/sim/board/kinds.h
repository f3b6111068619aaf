// An object's kind is the number of its configuration record. The enumerations of the records name the known ones.
#pragma once

#include <cstdint>
#include <string>
#include <type_traits>

#include "records/match3/levels.h"

namespace game {

template <class Enum>
requires std::is_enum_v<Enum>
constexpr std::uint32_t KindOf(Enum member) {
  return std::uint32_t(member);
}

// The name of a member of a records' enumeration, or its number.
template <class Enum>
std::string NameOfItem(Enum member) {
  const EnumItem* item = TableOf(member).find(std::int32_t(member));
  return item ? std::string(item->name) : std::to_string(std::int64_t(member));
}

// KindName returns the name in M3Chips, or the number.
std::string KindName(std::uint32_t kind);
bool IsRegularChip(std::uint32_t kind);  // of a colour that levels deal out

constexpr bool HasAny(M3DamageType set, M3DamageType kinds) {
  return (std::int32_t(set) & std::int32_t(kinds)) != 0;
}

}  // namespace game

// The description of a field from its C++ type, for fields that stand outside of a generated record.
#pragma once

#include <type_traits>

#include "records/list_ops.h"

namespace game {

// The kind is chosen at compile time. The last branch takes whatever is left for a list, so
// std::string, which has a value_type too, must be caught before it. A vector of std::uint8_t
// gives the kind UINT8 with the list operations of std::uint8_t.
template <class T>
constexpr Field FieldOfType() {
  Field field;
  if constexpr (std::is_same_v<T, std::string>)
    field.kind = FieldKind::STRING;
  else if constexpr (std::is_same_v<T, bool>)
    field.kind = FieldKind::BOOL;
  else if constexpr (std::is_same_v<T, std::uint8_t>)
    field.kind = FieldKind::UINT8;
  else if constexpr (std::is_same_v<T, std::uint16_t>)
    field.kind = FieldKind::UINT16;
  else if constexpr (std::is_same_v<T, std::int32_t>)
    field.kind = FieldKind::INT32;
  else if constexpr (std::is_same_v<T, std::uint32_t>)
    field.kind = FieldKind::UINT32;
  else if constexpr (std::is_same_v<T, std::int64_t>)
    field.kind = FieldKind::INT64;
  else if constexpr (std::is_same_v<T, std::uint64_t>)
    field.kind = FieldKind::UINT64;
  else if constexpr (std::is_same_v<T, float>)
    field.kind = FieldKind::FLOAT32;
  else if constexpr (std::is_same_v<T, double>)
    field.kind = FieldKind::FLOAT64;
  else if constexpr (std::is_enum_v<T>)
    field.kind = FieldKind::ENUM;
  else if constexpr (AnyRecord<T>) {
    field.kind = FieldKind::RECORD;
    field.record = &T::TABLE;
  } else if constexpr (std::is_base_of_v<PolyRecord, T>) {
    // The table is that of the class that the holder is declared for, not of what it holds.
    // decltype only names the type, so no holder is created.
    field.kind = FieldKind::POLY;
    field.record = &std::remove_pointer_t<decltype(T().get())>::TABLE;
  } else {
    using Element = typename T::value_type;
    // A list is described by its element's field with list set as well. Elements that have
    // getPrimaryId get list operations of their own.
    field = FieldOfType<Element>();
    if constexpr (requires(Element row) { row.getPrimaryId(); })
      field.list = &row_list_ops<Element>;
    else
      field.list = &list_ops<Element>;
  }
  return field;
}

}  // namespace game

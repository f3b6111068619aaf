// The interfaces through which records reach their data, and what these report.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/engine_ns.h"

namespace game {

enum class MetaIoError : std::int32_t {
  NONE = 0,
  NO_SPACE_LEFT_IN_ARRAY = 1,  // written into an array that is full
  HAS_LEFT_SPACE = 2,          // closed an array before all of its items were written
  ARRAY_STACK_IS_EMPTY = 3,    // closed an array while none was open
  FAIL_READ = 4,               // the input ended
  TYPE_DONT_MATCH = 5,
  DATA_MISSING = 7,  // the innermost array has no items left
  GENERIC = 10,      // anything else
};

// A stack of open arrays over typed items. A read that fails leaves 0 in integers and booleans and everything else as
// it was.
class IDataReader {
 public:
  virtual ~IDataReader() = default;

  virtual MetaIoError ReadU8(std::uint8_t& v) = 0;
  virtual MetaIoError ReadU16(std::uint16_t& v) = 0;
  virtual MetaIoError ReadI32(std::int32_t& v) = 0;
  virtual MetaIoError ReadU32(std::uint32_t& v) = 0;
  virtual MetaIoError ReadU64(std::uint64_t& v) = 0;
  virtual MetaIoError ReadI64(std::int64_t& v) = 0;
  virtual MetaIoError ReadFloat(float& v) = 0;
  virtual MetaIoError ReadBool(bool& v) = 0;
  virtual MetaIoError ReadDouble(double& v) = 0;
  virtual MetaIoError ReadString(std::string& v) = 0;
  virtual MetaIoError ReadNil() = 0;
  virtual MetaIoError BeginContainer() = 0;
  virtual MetaIoError GetContainerSize(std::int32_t& v) = 0;  // of the array just begun
  virtual MetaIoError EndContainer() = 0;                     // skips what was not read
};

// An array states its item count before its items.
class IDataWriter {
 public:
  virtual ~IDataWriter() = default;

  virtual MetaIoError WriteU8(std::uint8_t v) = 0;
  virtual MetaIoError WriteU16(std::uint16_t v) = 0;
  virtual MetaIoError WriteI32(std::int32_t v) = 0;
  virtual MetaIoError WriteU32(std::uint32_t v) = 0;
  virtual MetaIoError WriteI64(std::int64_t v) = 0;
  virtual MetaIoError WriteU64(std::uint64_t v) = 0;
  virtual MetaIoError WriteFloat(float v) = 0;
  virtual MetaIoError WriteBool(bool v) = 0;
  virtual MetaIoError WriteDouble(double v) = 0;
  virtual MetaIoError WriteString(std::string_view v) = 0;
  virtual MetaIoError BeginContainer(std::int32_t len) = 0;
  virtual MetaIoError EndContainer() = 0;
  virtual MetaIoError WriteNil() = 0;
};

}  // namespace game

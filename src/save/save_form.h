// These functions write and read the save file: the record of both states, enciphered.
#pragma once

#include <cstdint>
#include <string>

#include "core/coding/stream.h"

namespace game {

struct DataSave;

enum class PersistCode : std::int32_t {
  OK = 0,
  DATA_ERR = 1,
  IO_ERR = 2,
  IO_ERR_DISK_FULL = 3,
  NO_FILE = 4,
  NOT_READY = 5,
  NO_SECRET = 6,
};

struct PersistError {
  PersistCode code = PersistCode::OK;
  std::string descr;
  std::int64_t bytes = 0;     // written or read, before the cipher
  bool lacks_tables = false;  // what was read is the beginning of a damaged state

  bool IsOk() const { return code == PersistCode::OK; }
  // MayPass tells that a later attempt to read may succeed.
  bool MayPass() const { return code == PersistCode::NOT_READY || code == PersistCode::NO_SECRET; }
  operator PersistCode() const { return code; }
  std::string ToString() const;
};

// WriteSave and ReadSave close the file. What the streams throw goes on to the caller.
PersistError WriteSave(const DataSave& data, Stream& file, const std::string& secret);
// ReadSave and ReadPlainSave give what is left of a damaged save; its bytes are then 0.
PersistError ReadSave(DataSave& data, Stream& file, const std::string& secret);
PersistError ReadPlainSave(DataSave& data, std::string_view plain);

// IsWhole tells whether reading has found all that was once written. Reading forgives much: a table that can't be read
// is left out, and so is one of the two states.
bool IsWhole(const DataSave& data, const PersistError& read, std::uintmax_t file_size);

}  // namespace game

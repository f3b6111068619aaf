// Persister writes and reads the save file: one enciphered record with the state of this device and the one that the
// servers acknowledged last.
//
// A write goes to a temporary file that takes the save's place when it is whole and on the disk. Whenever the program
// dies, the save or the temporary file holds a whole state, and reading finds the newest.
#pragma once

#include <filesystem>
#include <string>

#include "engine/base/task.h"
#include "save/save_form.h"

namespace game {

class Persister {
 public:
  using Path = std::filesystem::path;

  // LoadFromFile answers NOT_READY if the file can't be opened or read now, which says nothing about what it holds.
  static PersistError LoadFromFile(DataSave& data, const Path& path, const std::string& secret);
  // LoadNewest takes the newest whole state among the save and what interrupted writes have left beside it, and removes
  // what was cut off; failing that, the best that can still be read. It says in the log when that is not the save
  // itself. If there is none, the error is the save's own.
  static PersistError LoadNewest(DataSave& data, const Path& path, const std::string& secret);

  static PersistError SaveToFile(const DataSave& data, const Path& path, const std::string& secret);
  // SaveToFileAsync writes on a worker. A state never takes the place of one that was handed over later.
  static Task<PersistError> SaveToFileAsync(DataSave data, Path path, std::string secret);

 private:
  struct Write;
  static PersistError DoSaveToFile(const DataSave& data, const Write& write);
};

}  // namespace game

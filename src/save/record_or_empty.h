// RecordOrEmpty gives the record that another one names by id, and an empty one if it names none. It is for records
// that one can do without: when an update has taken one away, what names it goes on, and the maker hears of it.
#pragma once

#include <string>

#include "common/fence.h"
#include "engine/base/error.h"
#include "save/configs.h"

namespace game {

template <class Record>
const Record& RecordOrEmpty(Configs& configs, std::uint32_t id) {
  static const Record EMPTY;
  const Record* const found = id == 0 ? nullptr : configs.Find<Record>(id);
  if (id != 0 && !found) {
    const std::string name = "record " + std::to_string(id);
    Fence::Report(name, "another record names it", std::make_exception_ptr(Error("There is no " + name)));
  }
  return found ? *found : EMPTY;
}

}  // namespace game

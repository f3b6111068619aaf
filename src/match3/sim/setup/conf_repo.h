// The board's window onto the configuration: its records, found by kind and number or by kind and @ path name.
#pragma once

#include <cstdint>
#include <string_view>

#include "engine/base/engine_ns.h"

namespace game {

struct ConfBase;

class M3IConfRepo {
 public:
  virtual ~M3IConfRepo() = default;

  // Null when there is no such record, or when it is of another kind.
  template <class Record>
  const Record* FindConfig(std::uint32_t id) const {
    return dynamic_cast<const Record*>(Find(id));
  }
  template <class Record>
  const Record* FindConfig(std::string_view strid) const {
    return dynamic_cast<const Record*>(Find(strid));
  }

  // The store's entries in their order. The class is known without reading the record.
  virtual int Count() const = 0;
  virtual std::uint32_t ClassAt(int index) const = 0;
  virtual const ConfBase* At(int index) const = 0;

 protected:
  virtual const ConfBase* Find(std::uint32_t id) const = 0;
  virtual const ConfBase* Find(std::string_view strid) const = 0;
};

}  // namespace game

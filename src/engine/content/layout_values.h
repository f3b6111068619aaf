// LayoutValues are what a variant tells its family: named values that take the place of "${name}" in a layout.
//
// They hold for an object and all below it. What an object sets goes before what it got from above, and a variant's
// before those of the layout that it starts from. Defaults count where nobody has set a value.
#pragma once

#include <map>
#include <string>

#include "engine/base/data.h"

namespace engine {

class LayoutValues {
 public:
  static bool AreNamedIn(const Data& data);

  void Set(const Data& values);
  void SetDefaults(const Data& values);
  LayoutValues ForChild() const;

  // PutInto replaces a text that is just a name by the value, of whatever kind. It throws Error for a name without a
  // value.
  Data PutInto(const Data& data) const;

 private:
  struct Value {
    Data data;
    bool is_own = false;  // set on this very object
  };

  const Data& Get(const std::string& name) const;
  Data PutIntoText(std::string text) const;

  std::map<std::string, Value> values_;
};

}  // namespace engine

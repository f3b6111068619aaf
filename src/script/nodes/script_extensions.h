// IScriptExtensions is a component to which scripts may attach objects of their own.
#pragma once

#include <cstdint>

#include "script/binding/native_types.h"

namespace game {

class IScriptExtensions {
 public:
  virtual void AddExt(const DynVal& value) = 0;
  virtual ScriptValue GetExt(std::uint32_t type_id) const = 0;  // by its class or one that it derives from; else nil

 protected:
  ~IScriptExtensions() = default;
};

}  // namespace game

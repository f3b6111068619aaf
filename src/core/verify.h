// Verify throws an Error when a condition that must hold does not. The message is made only then.
#pragma once

#include <initializer_list>
#include <string_view>

#include "core/text/format.h"
#include "engine/base/engine_ns.h"
#include "engine/base/error.h"

namespace game {

inline void Verify(bool condition, std::string_view msg = "A condition that must hold does not") {
  if (!condition) throw Error(std::string(msg));
}
inline void Verify(bool condition, std::string_view fmt, std::initializer_list<FormatArg> vals) {
  if (!condition) throw Error(Format(fmt, vals));
}

}  // namespace game

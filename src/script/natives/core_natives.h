// The script functions that every module may call: diagnostics, conversions, time and chance, vectors and rotations,
// and the way to host objects that no binding covers.
#pragma once

#include <cstdint>

#include "script/binding/native.h"

namespace game {

const NativeList& DiagnosticNatives();
const NativeList& ReflectionNatives();
const NativeList& VectorNatives();

// Script_NextId gives ids that are unique in one run of the program, for scripts and game code alike.
class Script_NextId {
 public:
  static std::uint32_t Gen() { return ++ids; }

 private:
  static inline std::uint32_t ids = 0;
};

}  // namespace game

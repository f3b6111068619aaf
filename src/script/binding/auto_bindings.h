// VEXA_DLL_AutoBindings makes the data model known to scripts: its enumerations, and the configuration records that
// scripts use as classes.
#pragma once

#include "script/modules/symbols.h"

namespace game {

class VEXA_DLL_AutoBindings {
 public:
  // Register runs the groups in order. The scope must hold the built-in types and nothing of this yet.
  static void Register(GlobalScope& globs);
};

// VEXA_AutoBindings_DLL has the groups in which the symbols are defined, by number.
class VEXA_AutoBindings_DLL {
 public:
  static constexpr int COUNT = 74;
  static void Register(int group, GlobalScope& globs);
};

}  // namespace game

// The sample game's scripts: what bombs, combos, honey, belts, portals and boosters do on the board, and what the
// board's window shows of it. Records refer to a function as "module:function", such as "m3/bombs:rocket".
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "records/shared/shared.h"
#include "script/modules/builder.h"

namespace game::content {

std::vector<vexa::Module> BoardScripts();  // those that need no window
std::vector<vexa::Module> Scripts();       // all
// The file that the game opens as ScriptEnvironment::BundlePath. The symbols are all that the program gives to scripts.
std::string PackScripts(const BaseScope& symbols);
// A function that isn't there is an error.
ConfVEXA ScriptReference(std::string_view name);

}  // namespace game::content

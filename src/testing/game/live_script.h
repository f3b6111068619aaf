// Lets a test ask the running game through its script functions.
#pragma once

#include "script/modules/builder.h"

namespace game {

// Runs the statements for one tick and gives what they return. The game's own scripts are loaded anew afterwards, so
// none of them may be running.
bool RunLiveScript(vexa::Body body);

}  // namespace game

// Makes the board's window and its parts known to whoever opens windows and reads layouts. Called once, at start-up.
#pragma once

#include "engine/base/engine_ns.h"

namespace game {

void RegisterM3View();

}  // namespace game

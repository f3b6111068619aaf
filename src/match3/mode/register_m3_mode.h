// Makes the windows around a level known to whoever opens windows by name. Called once, at start-up.
#pragma once

#include "engine/base/engine_ns.h"

namespace game {

void RegisterM3Mode();

}  // namespace game

// RegisterApp makes the windows and components of all features known to layouts and to whoever opens windows by name.
#pragma once

#include "engine/base/engine_ns.h"

namespace game {

void RegisterApp();

}  // namespace game

// Tutorials that come up when the player first meets something.
#pragma once

#include "engine/engine_ns.h"

namespace game {

class ContextualTutorials {};  // stub: what calls for one

}  // namespace game

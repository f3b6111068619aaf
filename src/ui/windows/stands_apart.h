// StandsApart marks a part of a window that costs only itself when it fails, such as an icon: it goes, and the window
// stays. The maker hears of it by the object's name.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"

namespace game {

class StandsApart final : public Component {};

}  // namespace game

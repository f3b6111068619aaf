// UIKeepInputOnBackBtn keeps what was typed when the back key ends the editing.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"

namespace game {

class UIKeepInputOnBackBtn final : public Component {};  // stub: puts the text back

}  // namespace game

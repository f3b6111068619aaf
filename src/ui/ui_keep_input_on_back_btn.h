// UIKeepInputOnBackBtn keeps what was typed when the back key ends the editing.
#pragma once

#include "engine/component.h"
#include "engine/engine_ns.h"

namespace game {

class UIKeepInputOnBackBtn final : public Component {};  // stub: puts the text back

}  // namespace game

// UIKeepInputOnBackBtn keeps what was typed when the back key ends the editing.
#pragma once

#include "engine/scene/component.h"
#include "engine/base/engine_ns.h"

namespace game {

class UIKeepInputOnBackBtn final : public Component {};  // stub: puts the text back

}  // namespace game

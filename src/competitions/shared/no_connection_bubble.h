// What a competition says to who has no network: why the others stand still, and that nobody can finish this way.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

void ShowNoConnectionBubble(Ref<SceneObject> speaks_of);  // the window's mark for it; may be none

}  // namespace game

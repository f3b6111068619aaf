// The bubble that a competition shows to a player without a network: why the others stand still, and that nobody can
// finish this way.
#pragma once

#include <functional>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

// ShowNoConnectionBubble points at the window's mark for a missing network, which may be null.
void ShowNoConnectionBubble(Ref<SceneObject> speaks_of);
void ShowNoConnectionBubble(Ref<SceneObject> speaks_of, const std::string& text, std::function<void()> go_on);

}  // namespace game

// What a competition says to who has no network: why the others stand still, and that nobody can finish this way.
#pragma once

#include <functional>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

// It speaks of the window's mark for it, which may be none.
void ShowNoConnectionBubble(Ref<SceneObject> speaks_of);
void ShowNoConnectionBubble(Ref<SceneObject> speaks_of, const std::string& text, std::function<void()> go_on);

}  // namespace game

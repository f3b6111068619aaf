// What scripts may do with the scene: objects and their places, windows and their children, visual effects, and what moves,
// animates and sounds.
#pragma once

#include "script/native.h"

namespace game {

const NativeList& SceneNatives();   // objects, windows and effects; first, since other classes derive from its Component
const NativeList& MotionNatives();  // animators, tweens and sounds

}  // namespace game

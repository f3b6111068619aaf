// Script functions for the scene: objects and their places, windows and their children, visual effects, and what moves,
// animates and sounds.
#pragma once

#include "engine/scene/scene_object.h"
#include "script/binding/native.h"

namespace game {

const NativeList& SceneNatives();  // objects, windows and effects; first, since other classes derive from its Component
const NativeList& MotionNatives();  // animators, tweens and sounds

// Scripts know a scene object by itself or by any component on it, and a transform is the object. What takes a
// Component therefore takes an Object.
SceneObject& SceneObjectOf(Object& object);

}  // namespace game

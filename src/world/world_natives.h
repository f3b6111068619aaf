// The script functions of the world that the player walks in.
#pragma once

#include "script/binding/native.h"

namespace engine {
class ColliderRaycaster;
class SceneObject;
}  // namespace engine

namespace game {

const NativeList& WorldNatives();

// TapThroughTo lets taps on the world go through everything but this object, until it is undone.
Undo TapThroughTo(SceneObject& target, ColliderRaycaster& eye);

}  // namespace game

// The script functions of the world that the player walks in.
#pragma once

#include "script/binding/native.h"

namespace engine {
class ColliderRaycaster;
class SceneObject;
}  // namespace engine

namespace game {

const NativeList& WorldNatives();

// Until it is undone, taps on the world go through everything but this object.
Undo TapThroughTo(SceneObject& target, ColliderRaycaster& eye);

}  // namespace game

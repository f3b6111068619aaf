// A copy of one icon flies to another and takes its size on the way. It is drawn in the layer, above what lies between.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/scene_object.h"

namespace game {

Task<void> FlyIcon(Ref<SceneObject> icon, Ref<SceneObject> target, Ref<SceneObject> layer, float seconds);

}  // namespace game

// Texts that go by themselves stay for as long as it takes to read them.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/scene_object.h"

namespace game {

// ReadingTime is that of all texts which show on the page, in seconds.
float ReadingTime(const SceneObject& page);
bool HasRead(const SceneObject& page);             // whether it has had its first reading
float FirstReadingTime(const SceneObject& page);   // none for texts that the player has seen before
Task<void> UntilRead(Ref<SceneObject> page);       // or until a tap
Task<void> UntilFirstRead(Ref<SceneObject> page);  // the same, once for each text

}  // namespace game

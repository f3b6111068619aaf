// Finding what a cutscene names: objects of the scene by their paths, and the timelines of a record.
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "engine/scene/scene_object.h"
#include "records/world/cutscenes.h"

namespace game {

namespace CutsceneUtils {

// FindGameObject follows a path from an active root; below it hidden objects count, too. It returns null if there is no
// such object.
SceneObject* FindGameObject(std::string_view path);
SceneObject* FindGameObject(std::string_view path, std::span<SceneObject* const> rootObjects);
std::vector<SceneObject*> GetSceneRootObjects();  // of the active scene

}  // namespace CutsceneUtils

namespace CutsceneProtoSceneExtension {

const CutsceneProtoObjectTimeline* GetTimelineByPath(const CutsceneProtoScene& scene, std::string_view path);
// A copy whose timelines may be edited. It has no id and no preview point, and must outlive a player made of it.
CutsceneProtoScene TimelineClone(const CutsceneProtoScene& scene);

}  // namespace CutsceneProtoSceneExtension
}  // namespace game

/*
 * Resolves slash-separated paths to objects of the active scene, and looks up or copies timelines
 * of a cutscene record.
 */
#include "world/cutscenes/cutscene_utils.h"

#include <algorithm>

#include "engine/scene/scene.h"

namespace game {

SceneObject* CutsceneUtils::FindGameObject(std::string_view path) {
  return FindGameObject(path, GetSceneRootObjects());
}

SceneObject* CutsceneUtils::FindGameObject(std::string_view path, std::span<SceneObject* const> rootObjects) {
  if (path.empty()) return nullptr;
  const std::size_t slash = path.find('/');
  // For "a/b/c" the root "a" is matched and its Find gets "b/c"; for "a" the root itself is the
  // answer. The first active root of that name decides, even if its Find comes back empty-handed.
  for (SceneObject* root : rootObjects)
    if (!root->IsGone() && root->IsActiveSelf() && root->Name() == path.substr(0, slash))
      return slash == path.npos ? root : root->Find(path.substr(slash + 1));
  return nullptr;
}

std::vector<SceneObject*> CutsceneUtils::GetSceneRootObjects() {
  std::vector<SceneObject*> roots;
  for (const auto& root : Scenes::Get().Active().Roots())
    if (!root->IsGone()) roots.push_back(root.get());
  return roots;
}

const CutsceneProtoObjectTimeline* CutsceneProtoSceneExtension::GetTimelineByPath(const CutsceneProtoScene& scene,
                                                                                  std::string_view path) {
  const auto found = std::ranges::find(scene.timelines, path, &CutsceneProtoObjectTimeline::target);
  // An empty path would otherwise match a timeline without a target. The result points into the
  // scene's own list, so it lasts no longer than that.
  return path.empty() || found == scene.timelines.end() ? nullptr : &*found;
}

CutsceneProtoScene CutsceneProtoSceneExtension::TimelineClone(const CutsceneProtoScene& scene) {
  CutsceneProtoScene copy = scene;
  copy.id = 0;
  copy.preview_point = CutscenePoint::NONE;
  copy.show_quest_new_task_label_after_end = true;
  return copy;
}

}  // namespace game

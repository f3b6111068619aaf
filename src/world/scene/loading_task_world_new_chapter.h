// Rebuilds the world behind the title screen's book, which then turns its page to the new chapter.
#pragma once

#include "ui/loading/loading_tasks.h"
#include "world/scene/world_scene_context.h"

namespace game {

class LoadingTaskWorldNewChapter final : public LoadingTasksManager::ITask,
                                         public std::enable_shared_from_this<LoadingTaskWorldNewChapter> {
 public:
  LoadingTaskWorldNewChapter(WorldSceneContext& context, WorldSceneContext::SwitchRequest request)
      : w(context), request(std::move(request)) {}

  ScriptNodeWrapper ToScript() override;
  // ClearStage hides characters whom the chapter before has left and the scene has no use for; those of the
  // battle pass stay.
  static void ClearStage(WorldSceneContext& context);

 private:
  void OpenUI();
  void OnPlayerReady() const;

  WorldSceneContext& w;
  const WorldSceneContext::SwitchRequest request;
  bool ui_is_open = false;
};

}  // namespace game

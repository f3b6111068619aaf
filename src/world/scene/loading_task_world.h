// Rebuilds the world behind a loading window: a fan, a black-out, or the splash at the start of the game.
#pragma once

#include "ui/loading/loading_tasks.h"
#include "world/scene/world_scene_context.h"

namespace game {

class LoadingTaskWorld : public LoadingTaskWithUI {
 public:
  LoadingTaskWorld(const WindowClass& ui_type, WorldSceneContext& context,
                   const WorldSceneContext::SwitchRequest& request, bool show_progress_bar);

  static Task<void> LoadWithCameraSize(WorldSceneContext& context, float size);  // 0: with the reference size

 protected:
  NodePtr GetWorkerNode() override;
  NodePtr LoadingCompleteNode();

  WorldSceneContext& w;

 private:
  Action do_behind_ui_before_loading, do_behind_ui;
  float preserved_camera_size;
  std::int32_t loading_delay_ticks;
};

// The splash stays open; who opened it closes it.
class LoadingTaskWorldSplashScreen final : public LoadingTaskWorld {
 public:
  LoadingTaskWorldSplashScreen(WorldSceneContext& context, const WorldSceneContext::SwitchRequest& request);

 private:
  NodePtr GetWorkerNode() override;
  NodePtr GetShutdownNode() override;
};

}  // namespace game

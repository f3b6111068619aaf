// Changes the scene before the player's eyes: no window, and the camera glides from where it was.
#pragma once

#include "ui/loading/loading_tasks.h"
#include "world/cutscenes/model/blending_guide.h"
#include "world/scene/world_scene_context.h"

namespace game {

class LoadingTaskWorldSeamless final : public LoadingTasksManager::ITask,
                                       public std::enable_shared_from_this<LoadingTaskWorldSeamless> {
 public:
  // The blend's time runs from here: what the load takes of it is not made up for.
  LoadingTaskWorldSeamless(WorldSceneContext& context, WorldSceneContext::SwitchRequest request);

  ScriptNodeWrapper ToScript() override;

 private:
  class CameraSizeInterpolated;

  bool CameraBlendingInfoExists() const { return prev_camera_size > 0; }
  void OnPlayerReady() const;
  void SetupCameraBlending() const;

  WorldSceneContext& w;
  const WorldSceneContext::SwitchRequest request;
  float prev_camera_size = 0;
  Vec3 prev_camera_pos;
  BlendingGuide cam_blending_guide;
};

}  // namespace game

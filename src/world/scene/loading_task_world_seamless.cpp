/*
 * Loads the next world without a window and blends the camera from the old view into the new one.
 * The constructor notes the old camera's size and position, the script loads at that size, and
 * OnPlayerReady then makes the player and starts the blend on it.
 */
#include "world/scene/loading_task_world_seamless.h"

#include "common/g.h"
#include "common/object_tree.h"
#include "engine/drawing/camera.h"
#include "world/cutscenes/cutscene_camera_focus.h"
#include "world/cutscenes/cutscene_player.h"
#include "world/scene/loading_task_world.h"
#include "world/scene/world_scene.h"

namespace game {

class LoadingTaskWorldSeamless::CameraSizeInterpolated final : public CutscenePlayer::CameraSize {
 public:
  CameraSizeInterpolated(const Camera& camera, float source, BlendingGuide guide)
      : CameraSize(camera), source(source), guide(std::move(guide)) {}

  // A blend from 5 to 2.5 gives 3.75 when T is 0.5.
  float GetSize() const override { return Lerp(source, target, guide.GetT()); }

 private:
  const float source;
  const BlendingGuide guide;
};

LoadingTaskWorldSeamless::LoadingTaskWorldSeamless(WorldSceneContext& context, WorldSceneContext::SwitchRequest request)
    : w(context), request(std::move(request)), cam_blending_guide(G::GetEngineTime) {
  cam_blending_guide.transition_duration = 0.6f;
  // Without an earlier world prev_camera_size stays 0, which CameraBlendingInfoExists takes as
  // nothing to blend from.
  if (!w.world) return;
  prev_camera_size = w.world->camera_component->Size();
  prev_camera_pos = w.world->camera->transform.Position();
}

ScriptNodeWrapper LoadingTaskWorldSeamless::ToScript() {
  const auto self = shared_from_this();
  const auto load = [self] { return LoadingTaskWorld::LoadWithCameraSize(self->w, self->prev_camera_size); };
  return Script::Seq(MakeNode<SysScript::AwaitAsyncTask>(load),
                     MakeNode<SysScript::DelegateExecOnce>([self] { self->OnPlayerReady(); }));
}

void LoadingTaskWorldSeamless::OnPlayerReady() const {
  WorldScene::InitCameraSize(*w.world->camera_component, WorldScene::REFERENCE_CAM_ORTH_SIZE);  // the glide's end
  w.CreatePlayer();
  // The blend needs the player that CreatePlayer has just made, as it replaces that player's
  // camera_size.
  if (CameraBlendingInfoExists()) SetupCameraBlending();
  request.InvokeAllCallbacks();
}

void LoadingTaskWorldSeamless::SetupCameraBlending() const {
  Camera& camera = *w.world->camera_component;
  auto& camera_size = w.cutscene_player->camera_size;
  camera_size = std::make_unique<CameraSizeInterpolated>(camera, prev_camera_size, cam_blending_guide);
  // The reference size has just been set on the camera; this puts the blended size in its place at
  // once.
  camera_size->UpdateCamera(&camera);
  AsComponent<CutsceneCameraFocus>(*w.world->focus).BlendFrom(prev_camera_pos, cam_blending_guide);
}

}  // namespace game

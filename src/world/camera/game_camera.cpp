/*
 * After each frame's updates the camera is shifted along its own axis to a fixed distance from the
 * ground, and the listener is put on the point it looks at. A second component binds a canvas to
 * the default camera when there is one.
 */
#include "world/camera/game_camera.h"

#include "engine/base/error.h"
#include "engine/canvas/canvas.h"
#include "engine/drawing/camera.h"
#include "engine/scene/scene.h"
#include "ui/sound/sound.h"
#include "world/camera/ground.h"

namespace game {

GlobalAudioListenerGuard& GameCamera::FindListener() {
  std::vector<GlobalAudioListenerGuard*> guards;
  Scenes::Get().Collect(guards);
  if (guards.empty()) {
    Sound::Init();
    Scenes::Get().Collect(guards);
  }
  if (guards.empty()) throw Error("The scene has no audio listener");
  return *guards.front();
}

void GameCamera::OnCreated() {
  guard = &FindListener();
}

void GameCamera::LateUpdate() {
  const Vec3 forward = Placement().Forward();
  const auto ground = GroundPointSeenFrom(Placement().Position(), forward);
  if (!ground) return;
  // A shift along the axis leaves the point in view unchanged, so repeating it every frame causes
  // no drift.
  Placement().SetPosition(*ground - forward * FixedGroundDistance);
  guard->Placement().SetPosition(*ground);
  guard->Placement().SetRotation(Placement().Rotation());
}

void CameraBlindAutoinit::OnCreated() {
  auto& canvas = AsComponent<Canvas>(Owner());
  const SceneObject* object = Scenes::Get().Find("default_camera");
  Camera* camera = object ? object->Get<Camera>() : nullptr;
  if (!camera) return;
  canvas.SetCamera(camera);
  canvas.sorting_layer = "Location_Object_Top";
  camera->background = fallback_color;
  Placement().ResetLocal();
}

}  // namespace game

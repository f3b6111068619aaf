/*
 * Keeps a camera at a fixed offset from this object, so that moving the object moves the view.
 */
#include "world/cutscenes/cutscene_camera_focus.h"

#include "engine/drawing/camera.h"
#include "engine/scene/transform.h"

namespace game {

void CutsceneCameraFocus::Init(Camera& camera) {
  Vec3 hit;
  // The focus goes to where the view's centre meets the ground, before target_camera measures the
  // offset from it.
  if (camera.ViewportToPlane({0.5f, 0.5f}, {}, {0, 1, 0}, hit)) Placement().SetPosition(hit);
  target_camera(camera);
}

void CutsceneCameraFocus::target_camera(Camera& camera) {
  _camera = &camera;
  offset = camera.Placement().Position() - Placement().Position();
  prev_position.reset();
}

void CutsceneCameraFocus::LateUpdate() {
  if (!_camera) return;
  const Vec3 position = Placement().Position();
  const Vec3 wanted = position + offset;
  if (IsBlending()) {
    _camera->Placement().SetPosition(Lerp(blending->source, wanted, blending->guide.GetT()));
    // Forgetting the position makes the first frame after the blend place the camera exactly, even
    // if the focus rests.
    prev_position.reset();
  } else if (prev_position != position) {
    _camera->Placement().SetPosition(wanted);
    prev_position = position;
  }
}

}  // namespace game

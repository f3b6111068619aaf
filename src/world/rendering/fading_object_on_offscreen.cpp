/*
 * Checks in each update whether the target's point lies within the camera's picture, and fires an
 * animator trigger when the answer changes. Start finds the animator, the target and the camera
 * before it makes the first check itself.
 */
#include "world/rendering/fading_object_on_offscreen.h"

#include "common/object_tree.h"
#include "engine/base/error.h"
#include "engine/drawing/camera.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"

namespace game {

void FadingObjectOnOffscreen::Start() {
  _thisAnimator = &AsComponent<Animator>(Owner());
  if (!_target) _target = &GetChild(Owner(), "pivot/sprite/fading_spot");
  SceneObject* camera = Scenes::Get().Find("default_camera");
  if (!camera) throw Error(Owner().Path() + " fades without a world's camera");
  _camera = &AsComponent<Camera>(*camera);
  Update();
}

void FadingObjectOnOffscreen::Update() {
  // The two flags should be opposites. If both are true, _visible turns false and "fadeout" fires;
  // the next update finds them different and returns.
  if (_visible != TargetIsInView()) return;
  _visible = !_visible;
  _thisAnimator->SetTrigger(_visible ? "fadein" : "fadeout");
}

bool FadingObjectOnOffscreen::TargetIsInView() const {
  const Vec3 point = _camera->WorldToScreen(_target->transform.Position());
  const Rect view = _camera->PixelRect();
  return point.x > 0 && point.x < view.width && point.y > 0 && point.y < view.height;
}

}  // namespace game

#include "ui/dialogs/ui_tutorial_mask.h"

#include "engine/canvas/canvas.h"
#include "engine/drawing/camera.h"
#include "ui/place.h"

namespace game {

// The first child is no shape: it has the camera, if the mask brings its own.
void UITutorialMask::Start() {
  if (auto* camera = Owner().GetInChildren<Camera>()) EnsureComponent<Canvas>().SetCamera(camera);
  const Focus& focus = EnsureComponent<Focus>();
  const Place shape = Part(focus.object_name);
  for (int i = 1; i < Owner().ChildCount(); ++i) Owner().Child(i).SetActive(false);
  shape.Show();
  shape->transform.SetPosition(focus.position);
  shape->transform.SetLocalScale(focus.scale);
}

}  // namespace game

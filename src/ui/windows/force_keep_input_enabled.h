// ForceKeepInputEnabled keeps its button usable while the window manager has switched input off.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/input/event_system.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"

namespace game {

class ForceKeepInputEnabled final : public Component {
 public:
  void OnCreated() override {
    raycaster = Owner().GetInParents<Raycaster>();
    button = Owner().Get<Button>();
  }
  void Update() override {
    if (raycaster) raycaster->SetEnabled(true);
    if (button) button->interactable = true;
  }

 private:
  Ref<Raycaster> raycaster;
  Ref<Button> button;
};

}  // namespace game

// Keeps its button usable while the window manager has switched input off.
#pragma once

#include "engine/button.h"
#include "engine/canvas.h"
#include "engine/component.h"
#include "engine/engine_ns.h"
#include "engine/event_system.h"
#include "engine/scene_object.h"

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

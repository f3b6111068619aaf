// UILoadingBlackout fades the screen to black and back, for a change of scene that needs no fan.
#pragma once

#include "engine/base/task.h"
#include "ui/loading/ui_loading_hud.h"

namespace engine {
class CanvasGroup;
}

namespace game {

class UILoadingBlackout final : public UILoadingHud {
 public:
  static constexpr const char* NAME = "UILoadingBlackout";

  void OnCreated() override;
  void Start() override;

 private:
  Task<void> AnimateAppear();
  Task<void> AnimateDisappear();
  Task<void> Fade(bool to_black);

  Ref<CanvasGroup> cg;
};

}  // namespace game

// UIBlockingOverlay is a window that can't be seen and takes every touch.
#pragma once

#include <functional>

#include "engine/canvas/canvas.h"
#include "engine/input/event_system.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIBlockingOverlay final : public UIWindowBase, public PointerDownHandler {
 public:
  static constexpr const char* NAME = "UIBlockingOverlay";

  void OnCreated() override {
    NewComponentOnce<Canvas>();
    NewComponentOnce<Raycaster>();
  }
  void OnPointerDown(PointerEvent&) override {
    if (OnPress) OnPress();
  }

  std::function<void()> OnPress;
};

}  // namespace game

// A HUD that any window may send off the screen and call back, without closing it.
#pragma once

#include "world/hud/ui_hud_elements.h"

namespace game {

class UIIdleHudBase : public UIHudElements {
 public:
  // Hide and Show act on the HUD that is open; without one nothing happens.
  static void Hide();
  static void Show();
  static bool IsHidden();

  void DoHide();
  void DoShow();

 protected:
  bool is_hidden = false;
};

class UIIdleHudExt : public UIIdleHudBase {};

}  // namespace game

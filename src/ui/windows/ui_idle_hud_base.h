// UIIdleHudBase is a HUD that any window may send off the screen and call back, without closing it. HUDs derive from it
// beside their own kind of window.
#pragma once

namespace game {

class UIIdleHudBase {
 public:
  // Hide and Show act on the HUD that is open; without one nothing happens.
  static void Hide();
  static void Show();
  static bool IsHidden();

  virtual ~UIIdleHudBase() = default;
  void DoHide();
  void DoShow();

 protected:
  bool is_hidden = false;
};

}  // namespace game

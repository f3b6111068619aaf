// The bases of the windows of live events. GvntUIActions opens them by their role in the event; they have their event
// before their assets load, and what else the role hands over before they start.
#pragma once

#include <functional>

#include "ui/windows/ui_window_base.h"

namespace game {

class GvntBase;

class UIGvntBase : public UISafeWindowBase {
 public:
  GvntBase* base_gvnt = nullptr;        // the hub keeps it, also once it is over
  bool tutorial_mode = false;           // a lesson opened the event's main window
  std::function<void()> custom_action;  // of an info window's play button
};

// Hides the markers in the house while it is open.
class UIGvntCompetitiveWithMarkers : public UIGvntBase {
 public:
  virtual void DoStart() = 0;
  virtual void DoAwake() {}  // before it is set up

  void OnCreated() override;
  void SafeStart() override;
  void OnClose() override;
};

// Shops and reward tracks.
class UIGvntShopBase : public UIGvntBase {
 public:
  virtual void DemonstrateRewards() {}
  void SetReopenShop(bool value) { reopen_shop_wnd = value; }

  bool is_demonstrating_rewards = false;
  bool scroll_to_saved_pos = false;          // start there, and not at what matters most now
  inline static float saved_scroll_pos = 0;  // from 0, the left edge, to 1, for whichever shop opens next
  bool reopen_shop_wnd = false;              // after a reward the shop comes back in place of the main window
};

}  // namespace game

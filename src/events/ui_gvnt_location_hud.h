// What lies over the place of a live event.
#pragma once

#include "world/hud/ui_hud_elements.h"

namespace game {

class GvntBase;
struct ConfUI;

class UIGvntLocationHud : public UIHudElements {  // stub: its counters, icons and play button
 public:
  static constexpr const char* kName = "UIGvntLocationHud";

  static void Open(const ConfUI&, GvntBase&, bool /*with_animation*/) {}  // stub: the same
};

}  // namespace game

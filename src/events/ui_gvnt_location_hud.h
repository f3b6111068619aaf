// What lies over the place of a live event.
#pragma once

#include "world/hud/ui_hud_elements.h"

namespace game {

class UIGvntLocationHud : public UIHudElements {  // stub: its counters, icons and play button
 public:
  static constexpr const char* kName = "UIGvntLocationHud";
};

}  // namespace game

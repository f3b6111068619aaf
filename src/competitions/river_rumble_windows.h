// What the river rumble shows between levels.
#pragma once

#include "world/hud/ui_hud_elements.h"

namespace game {

class UIRiverRumbleMainScreen final : public UIHudElements {  // stub: the river and who is on it
 public:
  static constexpr const char* kName = "UIRiverRumbleMainScreen";
};

}  // namespace game

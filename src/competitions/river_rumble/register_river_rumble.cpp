#include "competitions/river_rumble/register_river_rumble.h"

#include "competitions/river_rumble/windows/ui_river_rumble_choose_opponent.h"
#include "competitions/river_rumble/windows/ui_river_rumble_content.h"
#include "competitions/river_rumble/windows/ui_river_rumble_main_screen.h"
#include "competitions/river_rumble/windows/ui_river_rumble_notices.h"
#include "competitions/river_rumble/windows/ui_river_rumble_win.h"
#include "engine/scene/component_class.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"

namespace game {
namespace {

// Windows whose names are made up, or come from a list.
void DescribeRiverRumbleWindows() {
  WindowClass::Describe({
      {"UIRiverRumbleEnd", {}},
      {"UIRiverRumbleGuide", {}},
      {"UIRiverRumbleRestart", {}},
      {"UIRiverRumbleWarning", {.sorting_layer = "System"}},
      {"UIRiverRumbleWelcome", {}},
  });
}

}  // namespace

void RegisterRiverRumble() {
  DescribeRiverRumbleWindows();
  ComponentClass::Register<UIRiverRumblePlayer>();
  ComponentClass::Register<UIRiverRumbleContent>();
  WindowClass::Register<UIRiverRumbleMainScreen>({.type = UIType::HUD, .has_tint = false});
  WindowClass::Register<UIRiverRumbleMainProgress>(WindowLook());
  WindowClass::Register<UIRiverRumbleChooseOpponent>(WindowLook());
  WindowClass::Register<UIRiverRumbleWin>(WindowLook());
  for (const char* notice : {"UIRiverRumbleWelcome", "UIRiverRumbleRestart", "UIRiverRumbleGuide", "UIRiverRumbleEnd",
                             "UIRiverRumbleWarning"})
    WindowClass::Register<UIRiverRumbleNotice>(notice);
  NeedsOpener::Add<UIRiverRumbleChooseOpponent>();
}

}  // namespace game

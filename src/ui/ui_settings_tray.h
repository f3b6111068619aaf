// The menu of settings that slides out of a button during a level, and its switches.
#pragma once

#include <string>

#include "engine/component.h"
#include "engine/engine_ns.h"
#include "records/save/player_enums.h"

namespace game {

class UISettingsTray : public Component {
 public:
  void ShowSettingsMenu(bool) {}  // stub: opens and closes the menu

  std::string btn_path;
};

class UISettingBtn : public Component {  // stub: switches its setting
 public:
  EnumUserSetting setting = EnumUserSetting::EnableSounds;
};

class UIHapticBtn : public Component {};  // stub: switches the device's vibration

}  // namespace game

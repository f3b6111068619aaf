// The tray with the player's switches that folds out of a button, and the switches on it.
#pragma once

#include <string>

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"
#include "records/save/player_enums.h"
#include "ui/motion/ui_anim_helper.h"
#include "ui/place.h"

namespace game {

class UISettingsTray final : public Component {
 public:
  void Start() override;
  void ShowSettingsMenu(bool show);
  bool IsOpen() const { return settings_menu_opened; }
  void ToggleSettingsMenu() { ShowSettingsMenu(!settings_menu_opened); }

  std::string btn_path = "tuning_btn";
  std::string animator_path = "plate_anchor";

 private:
  Place settings_btn;
  Ref<UIAnimHelper> settings_menu_animator;
  bool settings_menu_opened = false;
};

// UISettingBtn is a toggle for one of the player's settings.
class UISettingBtn final : public Component {
 public:
  void Init(EnumUserSetting shown) { setting = shown; }
  void Start() override;

  EnumUserSetting setting = EnumUserSetting::EnableSounds;
};

// UIHapticBtn is the toggle for vibration; it is hidden on devices that can't vibrate.
class UIHapticBtn final : public Component {
 public:
  void Start() override;
};

}  // namespace game

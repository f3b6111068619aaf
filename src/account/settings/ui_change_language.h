// UIChangeLanguage switches the game's language at a tap, and leads back to the settings.
#pragma once

#include <cstdint>

#include "records/progression/rewards_enums.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIChangeLanguage final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIChangeLanguage";
  static constexpr std::int32_t UI_SLOTS = 8;

  void Start() override;
  void HandleLanguageChange() override;
  void OnBackgroundClick() override { BackToSettings(); }
  bool OnAndroidBack() override;

 private:
  static void SetupLanguageItem(Place item, EnumLanguage ln);
  void BackToSettings();

  bool is_leaving = false;
};

}  // namespace game

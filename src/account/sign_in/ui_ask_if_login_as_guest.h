// UIAskIfLoginAsGuest asks players who want to play as a guest whether to keep the progress in an account after all.
#pragma once

#include <cstdint>
#include <functional>

#include "ui/dialogs/ui_yes_no_dialog.h"
#include "ui/place.h"

namespace game {

class UIAskIfLoginAsGuest final : public UIYesNoDialogBase {
 public:
  static constexpr const char* NAME = "UIAskIfLoginAsGuest";
  static constexpr const char* ANALYTICS_UI_NAME = "entrance_confirmation";

  static void Show(std::function<void()> on_yes, std::function<void()> on_no);  // yes: as a guest

  void Init() override;
  // Only the buttons close this window.
  void OnBackgroundClick() override {}
  bool OnAndroidBack() override { return true; }

 private:
  void HandleNoButton();

  std::int32_t ab_group = -1;
  Place no_btn;
};

}  // namespace game

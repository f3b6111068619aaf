// UIAccountTransferGuide shows the code that carries the player's progress to another installation of the game, and the
// way to the store. Nothing closes it. Without a code the player is only told to update.
#pragma once

#include <string>

#include "engine/base/task.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIAccountTransferGuide final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIAccountTransferGuide";

  static Task<void> Show();
  static Task<void> ShowBlocking();  // ends when there is no guide

  void Start() override;
  void OnBackgroundClick() override;

 private:
  static Task<void> ShowFallbackUI();
  void OnCopyButton();

  std::string account_transfer_code;
  Place btn_copy;
};

}  // namespace game

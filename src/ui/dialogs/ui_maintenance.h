// UIMaintenance says that something stands in the way of playing: work on the servers, no network, no room for the
// save. It may have a button of its own, and a close button; without either only the program can take it away.
#pragma once

#include <functional>
#include <string>

#include "ui/windows/ui_window_base.h"

namespace game {

class UIMaintenance final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIMaintenance";

  // `Show` opens the window at once. The button is there if it has an action; the window closes when that answers true.
  static UIMaintenance& Show(std::string title, std::string message, std::string bubble_message,
                             std::function<bool()> on_button, std::string button_text, bool show_close_button);
  static UIMaintenance& ShowNetworkError();

  void Start() override;
  void OnPressedButton();
  void OnPressedClose();
  void OnBackgroundClick() override { OnPressedClose(); }

  std::string title, message, bubble_message, button_text;
  std::function<bool()> on_button;
  bool show_close_button = true;
};

}  // namespace game

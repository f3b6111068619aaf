// UIMessage is a message with one button.
#pragma once

#include <functional>
#include <string>

#include "ui/windows/ui_meta.h"
#include "ui/windows/ui_window_base.h"

namespace game {

struct MessageOptions {
  std::function<bool()> on_button = {};
  std::function<void()> on_close = {};
  bool show_close_button = true;  // without it only the main button ends the message
  bool show_ok_button = true;
};

class UIMessage final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIMessage";
  static const UIMeta Meta;

  // `Show` opens the window at once.
  static UIMessage& Show(std::string title, std::string message, std::string button_text, MessageOptions options = {});
  void InitText(std::string new_title, std::string new_message, std::string new_button_text);

  void Start() override;
  void OnPressedClose();
  void OnPressedButton();
  void OnBackgroundClick() override { OnPressedClose(); }
  bool OnAndroidBack() override;

  std::string title, message, button_text;
  MessageOptions options;
};

}  // namespace game

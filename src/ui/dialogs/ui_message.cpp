/*
 * Shows a message and reports how it ended. Show opens the dialog and stores texts and options,
 * which Start then writes into the layout, so both must be set before Start. The main button runs
 * on_button, while the close button, the background and the back key share OnPressedClose and run
 * on_close.
 */
#include "ui/dialogs/ui_message.h"

#include <utility>

#include "ui/windows/notices.h"
#include "ui/windows/ui_meta.h"

namespace game {

const UIMeta UIMessage::Meta{
    .prefab = "ui/message_screen", .sorting_layer = "System", .has_background_tint_ = true, .type = UIType::DIALOG};

UIMessage& UIMessage::Show(std::string title, std::string message, std::string button_text, MessageOptions options) {
  auto& dialog = OpenNotice<UIMessage>();
  dialog.InitText(std::move(title), std::move(message), std::move(button_text));
  dialog.options = std::move(options);
  return dialog;
}

void UIMessage::InitText(std::string new_title, std::string new_message, std::string new_button_text) {
  title = std::move(new_title);
  message = std::move(new_message);
  button_text = std::move(new_button_text);
}

void UIMessage::Start() {
  Part("plate_anchor/plate_anim/close_btn").OnPress([this] { OnPressedClose(); });
  Part("plate_anchor/plate_anim/close_btn").Show(options.show_close_button);
  Part("plate_anchor/plate_anim/title/text_container_01/text").Write(title);
  Part("plate_anchor/plate_anim/text").Write(message);
  Part("plate_anchor/plate_anim/green_btn_anchor/green_btn/image/text").Write(button_text);
  Part("plate_anchor/plate_anim/green_btn_anchor/green_btn").OnPress([this] { OnPressedButton(); });
  Part("plate_anchor/plate_anim/green_btn_anchor/green_btn").Show(options.show_ok_button);
}

void UIMessage::OnPressedClose() {
  // The background and the back key get here even when the button is hidden, so hiding it alone
  // wouldn't keep them from closing the message.
  if (!options.show_close_button) return;
  if (options.on_close) options.on_close();
  CloseSelf();
}

void UIMessage::OnPressedButton() {
  if (options.on_button) options.on_button();
  CloseSelf();
}

bool UIMessage::OnAndroidBack() {
  OnPressedClose();
  // The answer is true even if OnPressedClose refused to close.
  return true;
}

}  // namespace game

/*
 * Builds and runs the notice that stands in the way of playing. Show opens the window and fills
 * its fields, and Start copies those fields into the layout, so they have to be set before Start
 * runs. Taps then go to OnPressedButton, which lets the action decide whether the window goes, or
 * to OnPressedClose, which show_close_button can block.
 */
#include "ui/dialogs/ui_maintenance.h"

#include <utility>

#include "common/l.h"
#include "engine/scene/scene_object.h"
#include "ui/place.h"
#include "ui/windows/force_keep_input_enabled.h"
#include "ui/windows/notices.h"

namespace game {

UIMaintenance& UIMaintenance::Show(std::string title, std::string message, std::string bubble_message,
                                   std::function<bool()> on_button, std::string button_text, bool show_close_button) {
  auto& window = OpenNotice<UIMaintenance>();
  window.title = std::move(title);
  window.message = std::move(message);
  window.bubble_message = std::move(bubble_message);
  window.on_button = std::move(on_button);
  window.button_text = std::move(button_text);
  window.show_close_button = show_close_button;
  return window;
}

UIMaintenance& UIMaintenance::ShowNetworkError() {
  return Show(L::T("Нет сети!"), L::T("Пожалуйста, проверь подключение к интернету или попробуй позже!"),
              L::T("Ой! Кажется, что-то сломалось!"), nullptr, "", true);
}

void UIMaintenance::Start() {
  const std::string plate = "plate_anchor/plate_anim/";
  Part(plate + "close_btn").OnPress([this] { OnPressedClose(); });
  Part(plate + "close_btn").Show(show_close_button);
  for (const char* unused : {"green_btn_anchor", "text_02", "image_02"}) Part(plate + unused).Hide();
  Part(plate + "bottom_container").Show();

  const Place anchor = Part(plate + "bottom_container/green_btn_anchor");
  // With no action, as from ShowNetworkError, the whole anchor is hidden and button_text is never
  // written.
  anchor.Show(on_button != nullptr);
  if (on_button) {
    const Place button = anchor["green_btn"];
    Part(plate + "bottom_container/green_btn_anchor/green_btn/image/text").Write(button_text);
    button.OnPress([this] { OnPressedButton(); });
    button->GetOrAdd<ForceKeepInputEnabled>();
  }
  Part(plate + "title/text_container_01/text").Write(title);
  Part(plate + "bottom_container/text_container/text_02").Write(message);
  Part("plate_anchor/plate/text_01").Write(bubble_message);
}

void UIMaintenance::OnPressedButton() {
  if (!IsEnabled()) return;  // it is closing, and its button takes taps whatever the input lock says
  // The action may destroy this window; the Ref then turns null, and CloseSelf isn't called on a
  // dead object.
  const Ref<UIMaintenance> window = this;
  // The action runs from a copy, since on_button goes when the window goes. An answer of false
  // leaves the window open for another press.
  if (const auto action = on_button; action() && window) CloseSelf();
}

void UIMaintenance::OnPressedClose() {
  // A tap on the background comes here too, so without the close button it does nothing.
  if (show_close_button) CloseSelf();
}

}  // namespace game

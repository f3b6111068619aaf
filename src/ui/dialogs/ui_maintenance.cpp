#include "ui/dialogs/ui_maintenance.h"

#include <utility>

#include "common/l.h"
#include "engine/scene/scene_object.h"
#include "ui/ui.h"
#include "ui/windows/force_keep_input_enabled.h"

namespace game {

UIMaintenance& UIMaintenance::Show(std::string title, std::string message, std::string bubble_message,
                                   std::function<bool()> on_button, std::string button_text, bool show_close_button) {
  auto& window = UI::OpenSync<UIMaintenance>();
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
  MakeButton(plate + "close_btn", [this] { OnPressedClose(); });
  GetChild(plate + "close_btn").SetActive(show_close_button);
  for (const char* unused : {"green_btn_anchor", "text_02", "image_02"}) GetChild(plate + unused).SetActive(false);
  GetChild(plate + "bottom_container").SetActive(true);

  SceneObject& anchor = GetChild(plate + "bottom_container/green_btn_anchor");
  anchor.SetActive(on_button != nullptr);
  if (on_button) {
    SceneObject& button = game::GetChild(anchor, "green_btn");
    ChildText(plate + "bottom_container/green_btn_anchor/green_btn/image/text", button_text);
    MakeButton(button, [this] { OnPressedButton(); });
    button.GetOrAdd<ForceKeepInputEnabled>();
  }
  ChildText(plate + "title/text_container_01/text", title);
  ChildText(plate + "bottom_container/text_container/text_02", message);
  ChildText("plate_anchor/plate/text_01", bubble_message);
}

void UIMaintenance::OnPressedButton() {
  if (!IsEnabled()) return;  // it is closing, and its button takes taps whatever the input lock says
  const Ref<UIMaintenance> window = this;
  if (const auto action = on_button; action() && window) CloseSelf();
}

void UIMaintenance::OnPressedClose() {
  if (show_close_button) CloseSelf();
}

}  // namespace game

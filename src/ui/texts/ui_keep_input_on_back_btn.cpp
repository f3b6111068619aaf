/*
 * Saves the field's text when the keyboard is cancelled and writes it back when the editing ends,
 * so the status must come first.
 */
#include "ui/texts/ui_keep_input_on_back_btn.h"

#include <utility>

#include "common/object_tree.h"

namespace game {

void UIKeepInputOnBackBtn::OnCreated() {
  input = &AsComponent<InputField>(Owner());
  input->on_keyboard.Add([self = Ref(this)](KeyboardStatus status) {
    if (self) self->OnKeyboardStatusChanged(status);
  });
  input->on_edit_ended.Add([self = Ref(this)](const std::string&) {
    if (self) self->OnEditEnded();
  });
}

void UIKeepInputOnBackBtn::OnKeyboardStatusChanged(KeyboardStatus status) {
  if (status == KeyboardStatus::Canceled) prev_text = input->Text();
}

void UIKeepInputOnBackBtn::OnEditEnded() {
  // The exchange empties prev_text, so a later ordinary end puts nothing old back.
  if (!prev_text.empty()) input->SetText(std::exchange(prev_text, {}));
}

}  // namespace game

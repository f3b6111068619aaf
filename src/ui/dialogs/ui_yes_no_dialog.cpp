/*
 * Asks a question and runs the action of the answer. Show opens the dialog and sets texts, actions
 * and the meaning of closing; Start in the base class then calls Init, which writes the texts and
 * wires the two buttons. Each answer, including the back key and a tap on the background, goes
 * through Answer, which runs the action first and closes the dialog after it.
 */
#include "ui/dialogs/ui_yes_no_dialog.h"

#include <utility>

#include "common/g.h"
#include "common/l.h"
#include "engine/scene/scene_object.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "ui/windows/force_keep_input_enabled.h"
#include "ui/windows/notices.h"

namespace game {

const UIMeta UIYesNoDialog::Meta{
    .prefab = "ui/yes_no_dialog", .sorting_layer = "System", .has_background_tint_ = true, .type = UIType::DIALOG};

void UIYesNoDialogBase::Answer(const std::function<void()>& answer) {
  if (!IsEnabled()) return;  // it is closing, and its buttons take taps whatever the input lock says
  // The action may destroy the dialog, as QuitGame can by closing it immediately; the Ref tells
  // whether there is still something to close.
  const Ref<UIYesNoDialogBase> dialog = this;
  // The argument refers to a field of this dialog, so a copy is run that outlives it. An empty
  // action is skipped, and the dialog just closes.
  if (const auto chosen = answer) chosen();
  if (dialog) dialog->CloseSelf();
}

bool UIYesNoDialogBase::OnAndroidBack() {
  OnPressedClose();
  return true;
}

void UIYesNoDialog::Show(std::string title, std::string message, std::string yes_text, std::string no_text,
                         std::function<void()> on_yes, std::function<void()> on_no, CloseIs close_is) {
  auto& dialog = OpenNotice<UIYesNoDialog>();
  dialog.title = std::move(title);
  dialog.message = std::move(message);
  dialog.yes_text = std::move(yes_text);
  dialog.no_text = std::move(no_text);
  dialog.on_yes = std::move(on_yes);
  dialog.on_no = std::move(on_no);
  dialog.close_is = close_is;
  dialog.Owner().GetOrAdd<ForceKeepInputEnabled>();
}

void UIYesNoDialog::ShowQuit() {
  // Here yes means staying, and has no action, while no quits. CloseIs::YES makes a tap on the
  // background or the back key mean staying, so neither leaves the game by accident.
  Show(L::T("Выйти из игры"), L::T("Как, уже уходите?! Даже чаю не попьете?"), L::T("Остаться"), L::T("Выйти"), nullptr,
       QuitGame, CloseIs::YES);
}

void UIYesNoDialog::QuitGame() {
  UI::Close<UIYesNoDialog>({.immediately = true});
  G::self->UserInitiatedQuit();
}

void UIYesNoDialog::Init() {
  const auto setup = [this](const std::string& path, const std::string& caption, void (UIYesNoDialog::*answer)()) {
    const Place button = Part("plate_anchor/plate_anim/green_and_red_btn_anchor/" + path);
    // Each button gets its own component, since ForceKeepInputEnabled looks for a Button on its
    // own object and not below it.
    button->GetOrAdd<ForceKeepInputEnabled>();
    button.OnPress([this, answer] { (this->*answer)(); });
    Part("plate_anchor/plate_anim/green_and_red_btn_anchor/" + path + "/image/text").Write(caption);
  };
  Part("plate_anchor/plate_anim/title/text").Write(title);
  Part("plate_anchor/plate_anim/text").Write(message);
  setup("green_btn", yes_text, &UIYesNoDialog::OnPressedYes);
  setup("red_btn", no_text, &UIYesNoDialog::OnPressedNo);
}

}  // namespace game

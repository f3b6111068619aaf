/*
 * Both dialogs take a name in two steps: TryConfirmInput accepts the text, keeps it and closes the
 * window, and then OnClose hands it to the caller. Each static Show passes the caller's values to
 * the window through an initialiser, and Start builds the window from them. UIEnterName swaps its
 * button for an inactive one while the field is empty, and UIRenaming lets one dialog exist at a
 * time.
 */
#include "account/profile/ui_name_entry.h"

#include <utility>

#include "account/profile/player_profile.h"
#include "common/g.h"
#include "common/l.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui_extensions.h"

namespace game {

void UINameEntry::SetupInput(const std::string& path) {
  input = &Part(path).As<InputField>();
  input->SetText(initial_val);
  input->on_submitted.Add([this](const std::string&) { TryConfirmInput(); });
  UIExtensions::SetupForNames(*input, {.limit = true, .focus = true});
}

void UINameEntry::TryConfirmInput() {
  const std::string typed = input->Text();
  if (typed.empty()) return;
  // Sanitising edits the field itself, so the text is compared before and after. Were "A  B" to
  // become "A B", the first press would only show the change, and the second would confirm it.
  G::self->player_profile->SanitizeNameInput(*input);
  if (input->Text() != typed) return;
  confirmed_name = typed;
  CloseSelf();
}

void UINameEntry::OnClose() {
  UIWindowBase::OnClose();
  // The name is taken out before the callback runs, so it is delivered once at most.
  if (const auto name = std::exchange(confirmed_name, std::nullopt)) OnConfirmed(*name);
}

void UIEnterName::Show(const std::string& initial_val, const Confirmed& OnConfirmed) {
  const UI::UIWindowInitializer<UIEnterName> init = [=](UIEnterName& window) {
    window.initial_val = initial_val;
    window.OnConfirmed = OnConfirmed;
  };
  UI::OpenAsync<UIEnterName>({.init = init, .wait_other_ui = false}).Forget();
}

void UIEnterName::Start() {
  Part("pivot/title/text").Write(L::T("Введите имя"));
  Part("pivot/text").Write(L::T("Представьтесь, пожалуйста, чтобы другие игроки знали как к вам обращаться"));
  confirm_btn = Part("pivot/green_btn_anchor/green_btn_height65px");
  inactive_confirm_btn = Part("pivot/brown_btn_anchor/brown_btn");
  for (const auto& button : {confirm_btn, inactive_confirm_btn}) Place(*button)["image/text"].Write(L::T("Продолжить"));
  confirm_btn.OnPress([this] { TryConfirmInput(); });
  SetupInput("pivot/panel");
  input->on_changed.Add([this](const std::string& text) { UpdateConfirmButton(text); });
  // SetupInput wrote the first text before `on_changed` had this listener, so the buttons need
  // their first state here.
  UpdateConfirmButton(initial_val);
}

void UIEnterName::UpdateConfirmButton(const std::string& text) {
  confirm_btn.Show(!text.empty());
  inactive_confirm_btn->SetActive(text.empty());
}

void UIRenaming::Show(const std::string& prompt, const std::string& initial_val, const Confirmed& OnConfirmed) {
  if (!busy.expired()) return;
  // Only the lifetime of this object matters, not its value: `busy` expires when the last copy of
  // `turn` is gone.
  const std::shared_ptr<void> turn = std::make_shared<bool>();
  busy = turn;
  UI::OpenAsync<UIRenaming>({.init = [=](UIRenaming& window) {
    window.turn = turn;
    window.prompt = prompt;
    window.initial_val = initial_val;
    window.OnConfirmed = OnConfirmed;
  }}).Forget();
}

void UIRenaming::Start() {
  const std::string plate = "plate_anchor/plate_anim/";
  anims->AnimationOpen = NameHash("open_rename");
  anims->AnimationClose = NameHash("close_rename");
  Part(plate + "text").Write(prompt);
  Part(plate + "green_btn/image/text").Write(L::T("OK"));
  Part(plate + "green_btn").OnPress([this] { TryConfirmInput(); });
  Part(plate + "close_btn").OnPress([this] { CloseSelf(); });
  SetupInput(plate + "panel");
}

bool UIRenaming::OnAndroidBack() {
  CloseSelf();
  return true;
}

}  // namespace game

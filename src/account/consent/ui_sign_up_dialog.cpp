#include "account/consent/ui_sign_up_dialog.h"

#include <utility>
#include <vector>

#include "common/l.h"
#include "core/text/format.h"
#include "engine/canvas/label.h"
#include "records/settings/services.h"
#include "ui/dialogs/ui_yes_no_dialog.h"
#include "ui/texts/ui_url_click_listener.h"
#include "ui/ui.h"

namespace game {
namespace {

std::string WithLinks(const std::string& text, const std::vector<std::string>& links) {
  const std::vector<FormatArg> args(links.begin(), links.end());
  return Format(text, args);
}

}  // namespace

void UISignUpDialog::Show(const ConfGDPRSettings& conf, std::function<void()> on_sign_up,
                          std::function<void()> on_dismiss, UISignUpDialogType type) {
  const bool is_old = type == UISignUpDialogType::oldies;
  const std::string terms =
      is_old ? WithLinks(conf.oldies_text(), conf.oldies_links) : WithLinks(conf.newbies_text(), conf.newbies_links);
  const auto init = [=](UISignUpDialog& dialog) {
    dialog.terms = terms;
    dialog.SignUpAction = on_sign_up;
    dialog.DismissAction = on_dismiss;
  };
  UI::OpenAsync<UISignUpDialog>(WindowClass::Named(is_old ? OLDIES : NEWBIES), {.init = init}).Forget();
}

void UISignUpDialog::Start() {
  const std::string plate = "plate_anchor/plate_anim/", button = plate + "green_and_red_btn_anchor/green_btn";
  Part(plate + "title/text").Write(L::T("Важная информация /note GDRP consent screen title"));
  Part(plate + "text").Write(terms);
  UIUrlClickListener::Setup(Part(plate + "text").As<Label>());
  Part(button + "/image/text").Write(L::T("Принять /note Accept ToS and privacy policy"));
  Part(button).OnPress([this] {
    agreed_to_sign_up = true;
    CloseSelf();
  });
}

void UISignUpDialog::OnClose() {
  if (const auto action = std::exchange(agreed_to_sign_up ? SignUpAction : DismissAction, nullptr)) action();
  UIWindowBase::OnClose();
}

bool UISignUpDialog::OnAndroidBack() {
  UIYesNoDialog::ShowQuit();
  return true;
}

}  // namespace game

/*
 * Puts a yes-or-no question and runs the callback that goes with the button pressed, then closes.
 * The close button and Android's back key close it without calling either callback.
 */
#include "clubs/windows/ui_club_exit.h"

#include "common/l.h"
#include "ui/ui.h"

namespace game {

void UIClubExit::Show(std::string message, std::function<void()> on_yes, std::function<void()> on_no) {
  UI::OpenAsync<UIClubExit>({.init = [=](UIClubExit& window) {
    window.message = message;
    window.on_yes = on_yes;
    window.on_no = on_no;
  }}).Forget();
}

void UIClubExit::Start() {
  const std::string root = "plate_anchor/plate_anim/", buttons = root + "green_and_red_btn_anchor/";
  Part(root + "title/text").Write(L::T("Покинуть клуб"));
  Part(root + "text").Write(message);
  Part(root + "close_btn").OnPress([this] { CloseSelf(); });
  Part(buttons + "green_btn/image/text").Write(L::T("Да"));
  Part(buttons + "green_btn").OnPress([this] { OnPressedYes(); });
  Part(buttons + "red_btn/image/text").Write(L::T("Нет"));
  Part(buttons + "red_btn").OnPress([this] { OnPressedNo(); });
}

bool UIClubExit::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIClubExit::Answer(const std::function<void()>& answer) {
  const Ref self(this);
  // Runs a copy, since answer refers to a field of this window and the action may destroy the
  // window while it runs. An empty callback, such as the null on_no from UIClubAboutMine, is
  // skipped.
  if (const auto action = answer) action();
  if (self) CloseSelf();
}

}  // namespace game

#include "account/social/ui_facebook_login_reward.h"

#include "account/sign_in/sign_in.h"
#include "account/social/facebook_login_reward.h"
#include "common/g.h"
#include "common/l.h"
#include "ui/ui.h"

namespace game {

void UIFacebookLoginReward::Start() {
  const std::string plate = "popup_facebook_anchor/popup_facebook_anim/";
  const std::string points = plate + "top_message_container/plate/";
  ChildText(plate + "title/text", L::T("Войдите через Facebook!"));
  ChildText(points + "text_01", L::T("Надёжно сохраните прогресс"));
  ChildText(points + "text_02", L::T("Играйте на любом устройстве с прежнего места"));
  ChildText(points + "text_03", L::T("Обменивайтесь подарками с друзьями"));
  ChildText(plate + "message_text", L::T("Мы ничего не будем отправлять на вашу страницу"));
  ChildText(plate + "blue_btn/image/text", L::T("Подключиться"));
  login_btn = &GetChild(plate + "blue_btn");
  MakeButton(*login_btn, [this] { Login(); });
  MakeButton(plate + "close_btn", [this] { CloseSelf(); });
  facebook_login_reward->OnOpenAdvertUI();
}

bool UIFacebookLoginReward::OnAndroidBack() {
  CloseSelf();
  return false;
}

// The button goes first: a login may fail at once.
void UIFacebookLoginReward::Login() {
  if (SaysThatOffline(*login_btn)) return;
  login_btn->SetActive(false);
  G::self->FacebookLogin([](SignInStatus status) {
    auto* const window = UI::Find<UIFacebookLoginReward>();
    if (!window) return;
    if (status == SignInStatus::Success)
      window->CloseSelf();
    else
      window->login_btn->SetActive(true);
  });
}

}  // namespace game

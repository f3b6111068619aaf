/*
 * Fills in the invitation and runs the login behind its button. The button hides during a login
 * and returns with a failed answer or when OfferAgain's wait is over; a success closes the window.
 * Start uses facebook_login_reward unchecked, so it has to be set before.
 */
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
  Part(plate + "title/text").Write(L::T("Войдите через Facebook!"));
  Part(points + "text_01").Write(L::T("Надёжно сохраните прогресс"));
  Part(points + "text_02").Write(L::T("Играйте на любом устройстве с прежнего места"));
  Part(points + "text_03").Write(L::T("Обменивайтесь подарками с друзьями"));
  Part(plate + "message_text").Write(L::T("Мы ничего не будем отправлять на вашу страницу"));
  Part(plate + "blue_btn/image/text").Write(L::T("Подключиться"));
  login_btn = Part(plate + "blue_btn");
  login_btn.OnPress([this] { Login(); });
  Part(plate + "close_btn").OnPress([this] { CloseSelf(); });
  facebook_login_reward->OnOpenAdvertUI();
}

bool UIFacebookLoginReward::OnAndroidBack() {
  CloseSelf();
  return false;
}

// The button goes first: a login may fail at once. One that is never answered gives it back after a while.
void UIFacebookLoginReward::Login() {
  // Offline no login is started and the button stays.
  if (SaysThatOffline(*login_btn)) return;
  login_btn.Hide();
  G::self->FacebookLogin([](SignInStatus status) {
    // The window is looked up afresh because it may have been closed before the answer; a captured
    // `this` would then dangle. If it was opened again meanwhile, the new one takes the answer.
    auto* const window = UI::Find<UIFacebookLoginReward>();
    if (!window) return;
    if (status == SignInStatus::Success)
      window->CloseSelf();
    else
      window->login_btn->SetActive(true);
  });
  StartRoutine(OfferAgain());
}

Task<void> UIFacebookLoginReward::OfferAgain() {
  // The wait runs from the tap and isn't cut short by an answer.
  co_await Seconds{PATIENCE};
  login_btn.Show();
}

}  // namespace game

/*
 * Asks a player who is about to play as a guest to confirm it or to save the progress instead.
 * Show opens the window and then hands it the two callbacks. Init fills in the texts and ties the
 * green button to yes, playing as a guest, and the blue one to no.
 */
#include "account/sign_in/ui_ask_if_login_as_guest.h"

#include <utility>

#include "account/sign_in/sign_in.h"
#include "account/social/facebook_login_reward.h"
#include "analytics/ab_testing.h"
#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/l.h"
#include "ui/ui.h"

namespace game {

void UIAskIfLoginAsGuest::Show(std::function<void()> on_yes, std::function<void()> on_no) {
  auto& dialog = UI::OpenSync<UIAskIfLoginAsGuest>();
  dialog.on_yes = std::move(on_yes);
  dialog.on_no = std::move(on_no);
}

void UIAskIfLoginAsGuest::Init() {
  ab_group = G::self->ab_testing->GetGroupFromConf("@ab_tests/entrance_screen");
  const std::string plate = "plate_anchor/plate_anim/";
  Part(plate + "title/text").Write(L::T("Вы уверены?"));
  Part(plate + "top_text").Write(L::T("Если играть гостем, при смене устройства ваш прогресс сбросится!"));
  Part(plate + "bottom_text").Write(L::T("Мы ничего не будем отправлять на вашу страницу"));

  Part(plate + "green_btn_mini_anchor/green_btn/image/text").Write(L::T("Играть гостем"));
  Part(plate + "green_btn_mini_anchor/green_btn").OnPress([this] { OnPressedYes(); });
  no_btn = Part(plate + "blue_btn_anchor/blue_btn");
  Part(plate + "blue_btn_anchor/blue_btn/image/text").Write(L::T("Сохранить прогресс"));
  no_btn.OnPress([this] { HandleNoButton(); });
  // The coin advertises the Facebook login reward, so it is hidden once that is claimed.
  no_btn["image/coins_icon_container/coins_icon"].Show(!G::self->facebook_login_reward->IsClaimed());

  GameAnalytics::Event(GameAnalytics::MakeUIOpenEvent(ANALYTICS_UI_NAME, ab_group));
}

void UIAskIfLoginAsGuest::HandleNoButton() {
  // Offline, the player gets a notice at the button and the press goes no further, so the choice
  // stays open.
  if (!SaysThatOffline(*no_btn)) OnPressedNo();
}

}  // namespace game

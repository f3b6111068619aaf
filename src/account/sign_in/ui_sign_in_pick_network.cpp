/*
 * Offers the ways to save progress: Facebook, Apple, Pinefield and transfer codes. Start reads
 * once which of them are available, and UpdateButtons draws the buttons from the current sign-in
 * state. Pressing a network's button signs out if the player is signed in and signs in otherwise;
 * success closes the window after a sign-in but only redraws it after a sign-out. Answers may come
 * when the window is gone, so the handlers carry a Ref to it and their own copy of the opener's
 * callback.
 */
#include "account/sign_in/ui_sign_in_pick_network.h"

#include <utility>

#include "account/sign_in/sign_in.h"
#include "account/social/facebook_login_reward.h"
#include "account/social/facebook_network.h"
#include "account/transfer/account_transfer_codes.h"
#include "analytics/ab_testing.h"
#include "analytics/game_analytics.h"
#include "common/events_system.h"
#include "common/g.h"
#include "common/l.h"
#include "core/text/text.h"
#include "engine/canvas/input_field.h"
#include "engine/device/clipboard.h"
#include "engine/scene/scene_object.h"
#include "ui/dialogs/ui_message.h"
#include "ui/loading/ui_long_loading_indicator.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

const std::string PLATE = "plate_anchor/plate_anim/";

}  // namespace

void AppleBtn::Update(bool is_signed_in) const {
  // The pictures are named by language and state: if the language's text is "en", a signed-in
  // player sees "en_sign_off". Children with other names are hidden, so without a match the button
  // has no picture.
  const std::string shown = EventText(L::language()) + (is_signed_in ? "_sign_off" : "_sign_in");
  const Place pictures = go["image"];
  for (int i = 0; i < pictures->ChildCount(); ++i) pictures->Child(i).SetActive(pictures->Child(i).Name() == shown);
}

bool UISignInPickNetwork::HasAny() {
  const G& g = *G::self;
  return g.facebook()->IsAvailable() || g.apple_sign_in->IsAvailable() || g.pinefield_sign_in->IsAvailable() ||
         AccountTransferCodes::ShouldShowInSettings();
}

bool UISignInPickNetwork::InvitesToLink() {
  const G& g = *G::self;
  // Only Facebook and Apple count here. A player linked to either is not invited, and Pinefield's
  // state changes nothing.
  const bool is_linked = g.FacebookIsConnected() || g.apple_sign_in->IsSignedIn();
  return !is_linked && (g.facebook()->IsAvailable() || g.apple_sign_in->IsAvailable());
}

void UISignInPickNetwork::Show(std::function<void()> on_close, std::function<void()> on_sign_in) {
  const auto init = [on_close = std::move(on_close), on_sign_in = std::move(on_sign_in)](UISignInPickNetwork& window) {
    // Tied to the closing itself, so on_close also runs when a successful sign-in closes the
    // window. The other callback, on_sign_in, runs after a sign-out too.
    if (on_close) window.AddCloseCb(on_close);
    window.UserCbAction = on_sign_in;
  };
  UI::OpenAsync<UISignInPickNetwork>({.init = init}).Forget();
}

void UISignInPickNetwork::Start() {
  facebook = G::self->facebook();
  ab_group = G::self->ab_testing->GetGroupFromConf("@ab_tests/entrance_screen");
  is_apple_available = G::self->apple_sign_in->IsAvailable();
  is_pinefield_available = G::self->pinefield_sign_in->IsAvailable();
  is_account_transfer_code_available = AccountTransferCodes::ShouldShowInSettings();

  Part(PLATE + "text")
      .Write(is_apple_available ? L::T("Подключитесь к Facebook или Apple ID, чтобы сохранить свой прогресс")
                                : L::T("Подключитесь, чтобы сохранить свой прогресс"));
  Part(PLATE + "title/text_container_01/text").Write(L::T("Сохранить прогресс"));
  Part(PLATE + "close_btn").OnPress([this] { CloseSelf(); });
  // This button is tied even where Facebook is unavailable; HandleFacebook then answers with a
  // notice. The Apple and Pinefield buttons are hidden instead.
  Part(PLATE + "blue_btn").OnPress([this] { HandleFacebook(); });
  Part(PLATE + "green_btn").Show(is_apple_available);
  Part(PLATE + "blue_btn_pinefield").Show(is_pinefield_available);
  if (is_apple_available) Part(PLATE + "green_btn").OnPress([this] { HandleApple(); });
  if (is_pinefield_available) Part(PLATE + "blue_btn_pinefield").OnPress([this] { HandlePinefield(); });
  Part(PLATE + "amazon").Show(is_account_transfer_code_available);
  const bool is_full = is_apple_available && is_pinefield_available && is_account_transfer_code_available;
  Part(PLATE + "emblem").Show(!is_full);  // or the window would leave the screen
  if (is_account_transfer_code_available) SetupCodes();
  UpdateButtons();
}

bool UISignInPickNetwork::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UISignInPickNetwork::UpdateButtons() {
  Part(PLATE + "text").Show(InvitesToLink());
  const bool is_connected = facebook->IsLoggedIn();
  Part(PLATE + "blue_btn/image/text").Write(L::T(is_connected ? "Выход из Facebook" : "Вход с Facebook"));
  Part(PLATE + "blue_btn/chain_icon_01").Show(is_connected);
  // The coin promises a reward, so it needs all three: Facebook is available, the player is not
  // logged in, and the reward is unclaimed.
  Part(PLATE + "blue_btn/image/coins_icon_container/coins_icon")
      .Show(facebook->IsAvailable() && !is_connected && !G::self->facebook_login_reward->IsClaimed());
  if (is_apple_available) {
    const bool is_signed_in = G::self->apple_sign_in->IsSignedIn();
    Part(PLATE + "green_btn/chain_icon_02").Show(is_signed_in);
    AppleBtn(Part(PLATE + "green_btn")).Update(is_signed_in);
  }
  if (is_pinefield_available) {
    const bool is_signed_in = G::self->pinefield_sign_in->IsSignedIn();
    Part(PLATE + "blue_btn_pinefield/chain_icon_03").Show(is_signed_in);
    Part(PLATE + "blue_btn_pinefield/image/text")
        .Write(L::T(is_signed_in ? "Выйти из Pinefield" : "Войти через Pinefield"));
  }
}

// The player may have closed the window meanwhile; whoever opened it hears of the change all the same.
void UISignInPickNetwork::FinishSignIn(const Ref<UISignInPickNetwork>& window, const std::function<void()>& tell,
                                       SignInStatus status) {
  // After an error the window stays open, so the player can try again or pick another network.
  if (status != SignInStatus::Success) return;
  if (window) window->CloseSelf();
  if (tell) tell();
}

void UISignInPickNetwork::FinishSignOut(const Ref<UISignInPickNetwork>& window, const std::function<void()>& tell) {
  // Without this redraw the button would go on offering to sign out.
  if (window) window->UpdateButtons();
  if (tell) tell();
}

void UISignInPickNetwork::HandleFacebook() {
  const Ref<UISignInPickNetwork> window = this;
  // Comes before the checks for availability and connection, so neither keeps a player from
  // logging out.
  if (facebook->IsLoggedIn()) {
    facebook->LogOut();
    return FinishSignOut(window, UserCbAction);
  }
  const Place button = Part(PLATE + "blue_btn");
  if (!facebook->IsAvailable()) return UIExtensions::ShowInfoFText(button, L::T("На этом устройстве недоступно."));
  if (SaysThatOffline(button)) return;
  G::self->FacebookLogin([window, tell = UserCbAction, group = ab_group](SignInStatus status) {
    // A cancelled login sends no event and tells the opener nothing. The event below therefore
    // carries 0 for success or 1 for an error.
    if (status == SignInStatus::Cancelled) return;
    GameAnalytics::Event(
        GameAnalytics::MakeFacebookLoginEvent(std::int32_t(status), ANALYTICS_LOGIN_EVENT_NAME, group));
    FinishSignIn(window, tell, status);
  });
}

// Apple's and the publisher's go the same way.
template <class Util>
void UISignInPickNetwork::HandleNetwork(const SignInNetwork& network, const char* button, auto make_event) {
  const Ref<UISignInPickNetwork> window = this;
  if (network.IsSignedIn())
    return Util::SignOut([window, tell = UserCbAction](bool success) {
      // After a failed sign-out nothing is redrawn and the opener is not told; SignOutOf has shown
      // the error by then.
      if (success) FinishSignOut(window, tell);
    });
  if (SaysThatOffline(Part(PLATE + button))) return;
  // Everything is captured by value, because the sign-in goes on through the servers' check after
  // this function has returned.
  Util::SignIn([window, make_event, tell = UserCbAction, group = ab_group](SignInStatus status) {
    if (status == SignInStatus::Cancelled) return;
    GameAnalytics::Event(make_event(std::int32_t(status), ANALYTICS_LOGIN_EVENT_NAME, group));
    FinishSignIn(window, tell, status);
  });
}

void UISignInPickNetwork::HandleApple() {
  HandleNetwork<AppleSignInUtil>(*G::self->apple_sign_in, "green_btn", GameAnalytics::MakeAppleLoginEvent);
}

void UISignInPickNetwork::HandlePinefield() {
  HandleNetwork<PinefieldSignInUtil>(*G::self->pinefield_sign_in, "blue_btn_pinefield",
                                     GameAnalytics::MakePinefieldLoginEvent);
}

void UISignInPickNetwork::SetupCodes() {
  Part(PLATE + "amazon/text").Write(L::T("Secret code"));
  Part(PLATE + "amazon/green_btn/image/text").Write(L::T("Restore"));
  Part(PLATE + "amazon/green_btn").OnPress([this] {
    if (!SaysThatOffline(Part(PLATE + "amazon/green_btn"))) RestoreByCode(this).Forget();
  });
  Part(PLATE + "amazon/panel/text_area/placeholder").Hide();
  auto& field = Part(PLATE + "amazon/panel").As<InputField>();
  const std::string copied = Trim(ClipboardText());
  // The clipboard may hold anything, so its text is offered only if it looks like a transfer code.
  field.SetText(AccountTransferCodes::IsLikelyTransferCode(copied) ? copied : "");
  field.on_changed.Add([field = Ref(&field)](const std::string& text) {
    // Typing " ab12" turns the field into "AB12". If SetText raises on_changed again, the text
    // already equals the code and the chain ends there; without the comparison it could go on
    // forever.
    if (const std::string code = InCapitals(Trim(text)); field && code != text) field->SetText(code);
  });
}

Task<void> UISignInPickNetwork::RestoreByCode(Ref<UISignInPickNetwork> window) {
  UILongLoadingIndicator::Show(false).Forget();
  // Read before the co_await, while the window is still there. After it the window is not touched,
  // because the player may have closed it.
  const std::string code = window->Part(PLATE + "amazon/panel").As<InputField>().Text();
  const auto result = co_await G::self->account_transfer_codes->TryRestoreByCode(code);
  if (!result.IsOK())
    UIMessage::Show(L::T("Recovery result"), AccountTransferCodes::GetErrorDescription(result.status), L::T("OK"));
  // Reached after success and failure alike, so the indicator does not stay on the screen. Success
  // shows no message here.
  UILongLoadingIndicator::Close();
}

}  // namespace game

/*
 * Runs the title screen in two modes: StartGame, with its buttons and sign-in offers, and
 * SwitchChapter, where the buttons are hidden and only the book is animated. Show stores the mode
 * and the callbacks in the window before Start reads them. GetFacts gathers what is known about
 * accounts, and the button methods turn that into a layout, again after each sign-in. A press on a
 * start button goes through HandleStartButton, which sets start_game_pressed and normally closes
 * the window. OnRelease then calls OnStartGame, but only if the player went on.
 */
#include "app/title/ui_title_screen.h"

#include "account/settings/settings_tray.h"
#include "account/sign_in/sign_in.h"
#include "account/sign_in/ui_ask_if_login_as_guest.h"
#include "account/sign_in/ui_sign_in_pick_network.h"
#include "account/social/facebook_login_reward.h"
#include "account/social/facebook_network.h"
#include "account/transfer/account_transfer_codes.h"
#include "analytics/ab_testing.h"
#include "analytics/game_analytics.h"
#include "analytics/measurements/lifetime_tracker.h"
#include "app/root.h"
#include "app/title/cats_minigame.h"
#include "assets/assets.h"
#include "common/l.h"
#include "common/partnership_features.h"
#include "common/platform.h"
#include "common/settings.h"
#include "engine/canvas/canvas.h"
#include "engine/device/clipboard.h"
#include "match3/flow/level_sequence_manager.h"
#include "progression/rewards/samsung_install_reward.h"
#include "services/tech_support.h"
#include "ui/dialogs/ui_yes_no_dialog.h"
#include "ui/loading/ui_long_loading_indicator.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "world/quests/windows/ui_quest_marker.h"
#include "world/scene/world_scene_context.h"
#include "world/story/story.h"
#include "world/story/story_manager.h"

namespace game {
namespace {

constexpr const char* ANALYTICS_UI_NAME = "entrance_screen";
constexpr const char* ANALYTICS_BUTTON_PLAY_NAME = "entrance_screen_play";
constexpr const char* ANALYTICS_BUTTON_PLAY_AS_GUEST_NAME = "entrance_screen_play_as_guest";
constexpr const char* ANALYTICS_BUTTON_PLAY_AS_GUEST_WITH_CONFIRMATION_NAME = "entrance_confirmation_play_as_guest";
constexpr const char* ANALYTICS_LOGIN_EVENT_NAME = "entrance_screen";
constexpr const char* ANALYTICS_LOGIN_WITH_CONFIRMATION_EVENT_NAME = "entrance_confirmation";

// Paths below Buttons(). PLAY names the button itself, while the other four name the containers
// that are shown or hidden as a whole.
constexpr const char* PLAY = "green_btn_anchor/green_btn";
constexpr const char* SOCIAL = "blue_btn_anchor";
constexpr const char* PICK_NETWORK = "blue_btn_ios_anchor";
constexpr const char* GUEST = "save_progress_container";
constexpr const char* GUEST_OR_APPLE = "save_progress_apple";
constexpr const char* SAVE_PROGRESS = "Сохрани\nпрогресс";

}  // namespace

const UIMeta UITitleScreen::Meta{.prefab = "ui/entrance_screen", .sorting_layer = "Loading", .type = UIType::NONE};

Task<void> UITitleScreen::Show(Mode mode, std::function<void()> OnOpen, std::function<void()> OnComplete) {
  if (mode == Mode::SwitchChapter) UIQuestMarker::need_camera_flight = true;
  // The callbacks are copied into the initializer, so they outlive this call. It is given as
  // pre_init because Start already needs mode and on_event_open.
  const UI::UIWindowInitializer<UITitleScreen> prepare = [=](UITitleScreen& window) {
    window.mode = mode;
    window.on_event_open = OnOpen;
    window.OnStartGame = OnComplete;
  };
  return UI::OpenAsync<UITitleScreen>({.pre_init = prepare});
}

void UITitleScreen::Start() {
  Root& root = Root::Get();
  story = root.main_story;
  ab_group = root.ab_testing->GetGroupFromConf("@ab_tests/entrance_screen_confirmation");
  if (anims && anims->helper) anims->helper->INPUT_BLOCK_TIMEOUT_SEC = 0.5f;
  book_root = Part("book");
  // Gives the renderers under the window the order and sorting layer of its own canvas, so that
  // they sort together with it.
  SetRendererSortingOrderRecursive(Owner(), AsComponent<Canvas>(Owner()).order,
                                   &AsComponent<Canvas>(Owner()).sorting_layer);

  if (mode == Mode::SwitchChapter) {
    Buttons().Hide();
    SetupChapterAnimations();
  } else {
    // SetupButtons comes before UpdateButtonsVisibility, which has the last word on the containers
    // both of them set. The event needs ab_group, read above.
    SetupStartGameAnimations();
    SetupButtons();
    UpdateButtonsVisibility();
    GameAnalytics::Event(GameAnalytics::MakeUIOpenEvent(ANALYTICS_UI_NAME, ab_group));
    // The exchange empties the member before the call, so the callback cannot run a second time.
    if (on_event_open) std::exchange(on_event_open, nullptr)();
  }
  EnsureBookContents(this).Forget();
}

// The house comes to light behind the book as it dissolves. A story that goes on with a cutscene shows its own first
// picture instead.
void UITitleScreen::OnClose() {
  const Root& root = Root::Get();
  // Stays true when a chapter is switched or there is no main story; otherwise ResolveCurrentScene
  // may change it. The location is rendered only if it is still true.
  bool waits_at_home = true;
  if (mode == Mode::StartGame && root.main_story) root.main_story->manager->ResolveCurrentScene(waits_at_home);
  if (root.location_context && waits_at_home) root.location_context->EnableLocationRendering(true);
  UILoadingHud::OnClose();
}

void UITitleScreen::OnRelease() {
  // The page content is released before the unused assets are unloaded, so that it can count among
  // them. OnStartGame comes last, when the window has let go of its pictures, and is skipped if
  // the screen went away without a start or a page turn.
  if (book_page_content) Assets::Release(book_page_content.Get());
  Assets::UnloadUnused(ASSET_MARK, AssetUnloadMode::Everything);
  imprints.clear();
  if (OnStartGame && (start_game_pressed || chapter_page_flip_proceed)) std::exchange(OnStartGame, nullptr)();
}

// Gathered anew at each GetFacts call and not stored, so a sign-in made while the screen is open
// shows up in the next answer.
struct UITitleScreen::Facts {
  bool apple;       // its sign-in exists on this device
  bool codes;       // account transfer codes are offered
  bool login;       // there is something to sign in to, and this player may
  bool connected;   // it has been done
  bool aggressive;  // playing without an account is the lesser button
};

UITitleScreen::Facts UITitleScreen::GetFacts() const {
  const Root& root = Root::Get();
  const auto group = [&](const char* test) { return root.ab_testing->GetGroupFromConf(test); };
  Facts facts{};
  facts.apple = root.apple_sign_in->IsAvailable();
  facts.codes = AccountTransferCodes::ShouldShowInSettings();
  const bool has_network = Settings::USE_SERVER && (facts.apple || facts.codes || root.facebook()->IsAvailable());
  // From the second session on the test no longer matters. In the first session group 1 gets no
  // offers, which leaves the plain play button.
  facts.login = has_network &&
                (root.lifetime_info->SessionNumber >= 2 || group("@ab_tests/title_screen_no_fb_first_session") != 1);
  facts.connected = root.apple_sign_in->IsSignedIn() || root.FacebookIsConnected();
  // Transfer codes rule out the guest layout whatever the test group is.
  facts.aggressive = !facts.codes && group("@ab_tests/title_screen_guest_layout_2022") != 1;
  return facts;
}

bool UITitleScreen::UsesLoginLayout() const {
  const Facts facts = GetFacts();
  return facts.login && !facts.connected;
}

void UITitleScreen::SetupLabel(const std::string& path, const char* text) {
  Buttons()[path + "/image/text"].Write(L::T(text));
}

void UITitleScreen::SetupButtons() {
  SetupLabel(PLAY, "Играть");
  // Empty options mean the plain play button; they choose the analytics name later on.
  Buttons()[PLAY].OnPress([this] { HandleStartButton(this, {}).Forget(); });
  SetupSettingsTray();
  SetupSaveProgressButtons();

  SetupLabel("start_over_btn_anchor/start_over_btn", "Начать сначала");
  Buttons()["start_over_btn_anchor/start_over_btn"].OnPress(ConfirmStartFromScratch);
  Buttons()["start_over_btn_anchor"].Show(PartnershipFeatures::IsNewGameButtonAvailable());

  // A first choice by layout. Here both guest containers are shown together;
  // UpdateButtonsVisibility then leaves one of them. PICK_NETWORK gets its visibility only here.
  const Facts facts = GetFacts();
  const bool guest = facts.login && !facts.connected && facts.aggressive;
  const bool plain = facts.login && !facts.connected && !facts.aggressive;
  Buttons()[GUEST].Show(guest);
  Buttons()[GUEST_OR_APPLE].Show(guest);
  Buttons()[SOCIAL].Show(plain && !facts.apple && !facts.codes);
  Buttons()[PICK_NETWORK].Show(plain && (facts.apple || facts.codes));
}

void UITitleScreen::SetupSettingsTray() {
  const Place tray = Buttons()["tuning_btn_anchor"];
  // GetOrAdd takes a component that is already on the object, so a repeated setup does not add a
  // second one.
  tray->GetOrAdd<UISettingsTray>();
  UIExtensions::SetupTechSupportIndicator(tray["tuning_btn"]);
  const Place pivot = tray["plate_anchor/plate_anim/pivot"];
  pivot["sound_btn_anim/sound_btn"]->GetOrAdd<UISettingBtn>().Init(EnumUserSetting::EnableSounds);
  pivot["music_btn_anim/music_btn"]->GetOrAdd<UISettingBtn>().Init(EnumUserSetting::EnableMusic);
  pivot["vibro_btn_anim/vibro_btn"]->GetOrAdd<UIHapticBtn>();
  // Help is offered only when support has an address. The handler captures nothing and looks up
  // the service at the press.
  pivot["question_btn_anim"].Show(Root::Get().tech_support->HasAddress());
  pivot["question_btn_anim/question_btn"].OnPress(
      [] { Root::Get().tech_support->ShowHelpCenter(EnumTechSupportPlacement::TitleScreen); });
  UIExtensions::SetupTechSupportIndicator(pivot["question_btn_anim"]);
}

void UITitleScreen::SetupSaveProgressButtons() {
  SetupSocialButton("blue_btn_anchor/blue_btn");
  SetupLabel("blue_btn_ios_anchor/blue_btn", SAVE_PROGRESS);
  // Both callbacks are the same static method, which finds the screen by itself, so neither holds
  // a pointer to this window.
  Buttons()["blue_btn_ios_anchor/blue_btn"].OnPress(
      [] { UISignInPickNetwork::Show(RefreshSignInButtons, RefreshSignInButtons); });

  // The two guest containers each have their own guest button at a different path, with the same
  // label and handler.
  for (const char* path : {"save_progress_container/green_btn_bottom_anchor/green_btn",
                           "save_progress_apple/green_btn_mini_anchor/green_btn"}) {
    SetupLabel(path, "Играть гостем");
    Buttons()[path].OnPress([this] { HandleStartAsGuestButton(); });
  }
  SetupSocialButton("save_progress_container/blue_big_top_btn_anchor/blue_big_btn");
  SetupSocialButton("save_progress_apple/blue_btn_anchor/blue_btn");
  const Place apple = Buttons()["save_progress_apple/green_btn_anchor/green_btn"];
  AppleBtn(apple).Update(false);
  apple.OnPress([this, apple] { AppleLogin(apple); });
}

void UITitleScreen::SetupSocialButton(const std::string& path) {
  const Place button = Buttons()[path];
  SetupLabel(path, SAVE_PROGRESS);
  button.OnPress([this, button] { FacebookLogin(button, false); });
  // The coin on the button promises the login reward, so it goes once that has been claimed.
  button["image/coins_icon_container/coins_icon"].Show(!Root::Get().facebook_login_reward->IsClaimed());
}

// Buttons for a device's own sign-in stay as the layout shows them.
void UITitleScreen::UpdateButtonsVisibility() {
  const Facts facts = GetFacts();
  const bool offers = facts.login && !facts.connected;
  const bool guest = offers && facts.aggressive;
  // PLAY is hidden exactly when `guest` is true, and then one guest container with its own start
  // button is shown: GUEST without Apple sign-in, GUEST_OR_APPLE with it. Keep these conditions in
  // step, or the player may have no way to start.
  Buttons()[PLAY].Show(facts.connected || !(facts.login && facts.aggressive));
  Buttons()[GUEST].Show(guest && !facts.apple);
  Buttons()[SOCIAL].Show(offers && !facts.aggressive && !facts.apple && !facts.codes);
  Buttons()[GUEST_OR_APPLE].Show(guest && (facts.apple || facts.codes));
}

void UITitleScreen::RefreshSignInButtons() {
  // Sign-in answers may come when the screen is gone, so it is looked up anew. Without a connected
  // account the layout stays as it is.
  auto* const screen = UI::Find<UITitleScreen>();
  if (screen && screen->GetFacts().connected) screen->SwitchUIToConnectedState();
}

void UITitleScreen::SwitchUIToConnectedState() {
  if (anims && anims->helper && anims->helper->animator) anims->helper->animator->SetTrigger("open_02");
  SetupStartGameAnimations();
  // Now that `connected` is true, this hides the offers it controls and shows PLAY.
  UpdateButtonsVisibility();
}

// Static, with a Ref instead of `this`, because the window may be destroyed while the coroutine
// waits; self is checked again after the wait.
Task<void> UITitleScreen::HandleStartButton(Ref<UITitleScreen> self, StartOptions options) {
  // Drops a second press, and any press while a code is being tried.
  if (self->start_game_pressed || self->is_recovering_via_code) co_return;
  if (self->ShouldTryRecoveryViaCode()) {
    // Both flags are set before the wait: one blocks further presses meanwhile, the other keeps
    // the code from being tried again. The game starts whatever the outcome.
    self->tried_recovery_via_code = self->is_recovering_via_code = true;
    UILongLoadingIndicator::Show(false).Forget();
    co_await Root::Get().account_transfer_codes->TryRestoreByCode(ClipboardText());
    // Closed before self is checked, so the indicator goes away even if the screen has gone.
    UILongLoadingIndicator::Close();
    if (!self) co_return;
    self->is_recovering_via_code = false;
  }
  // Also the flag that lets OnRelease call OnStartGame.
  self->start_game_pressed = true;
  if (auto* animator = self->Owner().Get<Animator>()) animator->SetTrigger("close_01");
  const char* const button = !options.as_guest_screen    ? ANALYTICS_BUTTON_PLAY_NAME
                             : options.with_confirmation ? ANALYTICS_BUTTON_PLAY_AS_GUEST_WITH_CONFIRMATION_NAME
                                                         : ANALYTICS_BUTTON_PLAY_AS_GUEST_NAME;
  GameAnalytics::Event(GameAnalytics::MakeButtonPressedEvent(button, self->ab_group));
  // Returns without closing the screen. start_game_pressed is already set, so more presses are
  // ignored and OnStartGame still follows when the screen is released.
  if (CatsMinigame::IsEnabled()) {
    CatsMinigame::Start();
    co_return;
  }
  // May be called later, from the reward window, hence the Ref. When no reward is granted, it is
  // called at once.
  const auto close = [self] {
    if (self) self->CloseSelf();
  };
  if (!SamsungInstallReward::TryGrantInstallRewardWithWindow(close)) close();
}

void UITitleScreen::HandleStartAsGuestButton() {
  // Only group 1 is asked first. Its two answers lead to a guest start or to Facebook login, both
  // marked as confirmed for analytics.
  if (ab_group != AB_AS_GUEST_ENTRANCE_SCREEN_CONFIRMATION_ENABLED) {
    HandleStartButton(this, {.as_guest_screen = true}).Forget();
    return;
  }
  const Ref<UITitleScreen> self = this;
  UIAskIfLoginAsGuest::Show(
      [self] {
        if (self) HandleStartButton(self, {.as_guest_screen = true, .with_confirmation = true}).Forget();
      },
      [self] {
        // There is no button to pass here, and a null one skips the offline check in
        // FacebookLogin.
        if (self) self->FacebookLogin(nullptr, true);
      });
}

// A new game on a device where a code of another account was copied means that the player has just moved here.
bool UITitleScreen::ShouldTryRecoveryViaCode() const {
  const bool looks_new = Root::Get().m3_levels->GetCurrentLevelNumber() == 1;
  // The clipboard comes last in the chain, so it is read only when this is a first try at level 1,
  // codes are offered and the internet is not turned off.
  return !tried_recovery_via_code && looks_new && AccountTransferCodes::ShouldShowInSettings() &&
         !Platform::InternetIsTurnedOff() && AccountTransferCodes::IsLikelyTransferCode(ClipboardText());
}

void UITitleScreen::FacebookLogin(SceneObject* button, bool with_confirmation) {
  if (button && SaysThatOffline(*button)) return;
  // The callback takes a copy of the group and not `this`, so it may arrive after the window is
  // gone. The buttons are refreshed for every status, but a cancelled login sends no event.
  Root::Get().FacebookLogin([group = ab_group, with_confirmation](SignInStatus status) {
    RefreshSignInButtons();
    if (status != SignInStatus::Cancelled)
      GameAnalytics::Event(GameAnalytics::MakeFacebookLoginEvent(
          std::int32_t(status),
          with_confirmation ? ANALYTICS_LOGIN_WITH_CONFIRMATION_EVENT_NAME : ANALYTICS_LOGIN_EVENT_NAME, group));
  });
}

void UITitleScreen::AppleLogin(SceneObject& button) {
  if (SaysThatOffline(button)) return;
  // Follows the same pattern as FacebookLogin, but always reports the plain login name, as this
  // button is not part of the guest confirmation.
  AppleSignInUtil::SignIn([group = ab_group](SignInStatus status) {
    RefreshSignInButtons();
    if (status != SignInStatus::Cancelled)
      GameAnalytics::Event(GameAnalytics::MakeAppleLoginEvent(std::int32_t(status), ANALYTICS_LOGIN_EVENT_NAME, group));
  });
}

void UITitleScreen::ConfirmStartFromScratch() {
  // Progress is reset only from the confirming answer; cancelling has no callback and changes
  // nothing here.
  UIYesNoDialog::Show(
      L::T("Вы уверены?"), L::T("Игра начнётся с самого начала, и весь текущий прогресс будет сброшен"),
      L::T("Начать сначала"), L::T("Отмена"), [] { Root::Get().ResetProgressAndRestart(false); }, nullptr);
}

}  // namespace game

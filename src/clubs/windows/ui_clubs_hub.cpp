/*
 * Runs the main window of the clubs: it learns whether the player has a club and lays out four
 * tabs to suit. Open waits for the HUD, Start builds the tabs hidden, and DoStart shows the screen
 * once RefreshMembershipStatus has succeeded. That refresh is the centre: it takes the tabs down,
 * asks the server, binds the tabs anew and deals with the reward and private requests, and later
 * changes of club or name lead back to it. The tabs share my_club, me and the active pointer.
 * Coroutines hold a Ref to the window and test it after waiting, because the window may close or
 * the game restart.
 */
#include "clubs/windows/ui_clubs_hub.h"

#include <algorithm>
#include <utility>

#include "account/account_windows.h"
#include "account/profile/player_profile.h"
#include "account/social/facebook_network.h"
#include "analytics/game_analytics.h"
#include "clubs/chat/chat_tab.h"
#include "clubs/club_windows.h"
#include "clubs/clubs_hub.h"
#include "clubs/tabs/create_tab.h"
#include "clubs/tabs/friends_tab.h"
#include "clubs/tabs/join_tab.h"
#include "clubs/tabs/members_tab.h"
#include "clubs/tabs/ratings_tab.h"
#include "clubs/windows/member_pictures.h"
#include "clubs/windows/ui_club_about_mine.h"
#include "clubs/windows/ui_club_gifts.h"
#include "clubs/windows/ui_club_request_join_private.h"
#include "clubs/windows/ui_club_search.h"
#include "clubs/windows/ui_clubs_helper.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "common/settings.h"
#include "engine/canvas/image.h"
#include "progression/inventory/limits.h"
#include "records/clubs/settings.h"
#include "records/net/club_calls.h"
#include "ui/motion/open_states.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "world/hud/hud_elements.h"

namespace game {
namespace {

// Popups and the indicator lie directly under SCREEN; what PanelPart finds lies under ANIM.
const std::string SCREEN = "club_screen_anchor/";
const std::string ANIM = "club_screen_anchor/club_screen_anim";
constexpr const char* FLAG_IMAGE = "flag/image/placeholder_148x187";

}  // namespace

// Opening

bool UIClubsHub::HudNotExists() {
  // True while neither the HUD nor the other window named here exists; DoOpen waits as long as
  // that lasts.
  return !UI::Exists<UIHudElements>() && !UI::Find(WindowClass::Named("UIMesaSerial"));
}

// An open window is used again, and the club's id and the closing action are passed to it. The
// remaining options matter just for a new window.
void UIClubsHub::Open(ShowOptions options, std::uint32_t show_club_id) {
  if (TellIfLocked()) return;
  if (!Settings::USE_SERVER) return TellClubsNeedConnection();
  if (auto* const window = UI::Find<UIClubsHub>()) return window->BeginAgain(show_club_id, std::move(options.on_close));
  DoOpen(std::move(options), show_club_id).Forget();
}

Task<void> UIClubsHub::DoOpen(ShowOptions options, std::uint32_t show_club_id) {
  while (HudNotExists()) {
    co_await NextFrame{};
    if (!G::self->clubs_hub) co_return;  // the game restarts
  }
  // The values are captured by copy because nobody awaits OpenAsync: this coroutine may have ended
  // by the time init runs.
  const auto init = [show_club_id, on_close = options.on_close](UIClubsHub& window) {
    window.show_club_id = show_club_id;
    window.AddCloseCb(on_close);
  };
  UI::OpenAsync<UIClubsHub>({.init = init, .wait_other_ui = options.wait_other_ui}).Forget();
}

// BeginAgain serves the window's own dialogs that lead back to it. Another window would wait until the player closes
// this one, and then open.
void UIClubsHub::BeginAgain(std::uint32_t its_show_club_id, std::function<void()> on_close) {
  AddCloseCb(std::move(on_close));
  RefreshMembershipStatus().Forget();
  if (its_show_club_id != 0) OpenInfo(its_show_club_id);
}

UIClubsHub::UIClubsHub() = default;
UIClubsHub::~UIClubsHub() = default;

void UIClubsHub::Start() {
  clubs_hub().ResetLastMessageNotification();
  UIClubsHubBase::Start();
  PanelPart("close_btn").OnPress([this] { CloseSelf(); });
  PanelPart("flag").OnPress([this] { ShowMyClub().Forget(); });
  PanelPart("club_dialog_pivot").Hide();
  indicator = Part(SCREEN + "connection_indicator");
  indicator->SetActive(false);

  // All six tabs are made once and live as long as the window. Which of them get a mark is decided
  // at each refresh, so mark_button is still unset here.
  tabs.push_back(std::make_unique<CreateTab>(*this));
  tabs.push_back(std::make_unique<JoinTab>(*this));
  tabs.push_back(std::make_unique<ChatTab>(*this));
  tabs.push_back(std::make_unique<MembersTab>(*this));
  tabs.push_back(std::make_unique<RatingsTab>(*this));
  tabs.push_back(std::make_unique<FriendsTab>(*this));
  for (const auto& tab : tabs) tab->Activate(false);
  Part("club_screen_anchor").Hide();
  DoStart().Forget();
}

// The screen stays hidden until membership is known, so the player doesn't see tabs for the wrong
// state. The game is tested before the window, because a restart takes away the hub that the next
// lines use. New gifts are checked even if the window has closed meanwhile.
Task<void> UIClubsHub::DoStart() {
  const Ref self(this);
  const bool is_known = co_await RefreshMembershipStatus();
  if (!G::self || !G::self->clubs_hub) co_return;
  if (is_known && self) {
    ClubsHub::ConfirmBecameAvailable(G::GetTimeStamp(), limits());
    if (!my_club) UIClubsHelper::CheckRequestsToPrivateClubs(clubs_hub(), limits());
  }
  G::self->clubs_hub->CheckNewGifts().Forget();
  if (!self || !is_known) co_return;
  Part("club_screen_anchor").Show();
  if (show_club_id != 0) OpenInfo(show_club_id);
}

// A private club has let the player in.
void UIClubsHub::TakePrivateJoin() {
  // my_club must be set. The acceptance window appears just if the request was made to this very
  // club.
  if (!limits().HasAnyRelated(EnumLimit::club_priv_club_join_request)) return;
  if (my_club->type == ClubType::Private) {
    if (limits().IsMax({EnumLimit::club_priv_club_join_request, my_club->id}))
      UIClubRequestJoinPrivate::OpenAccept(*my_club);
    GameAnalytics::Event<EventJoinClub>();
    GameAnalytics::Event(GameAnalytics::MakeEventJoinClubFunnel<EventJoinClubFunnel>(
        EnumJoinClubFunnelEvent::Join, EnumJoinClubFunnelOpenUI::None, std::int32_t(my_club->type)));
  }
  // With a club, the requests have served their purpose. Left in place, they would bring this
  // function back to work at the next refresh and could later be reported as rejected by
  // CheckRequestsToPrivateClubs.
  limits().RemoveAllRelated(EnumLimit::club_priv_club_join_request);
}

// The hub may be gone already when a restart closes the window, hence the test.
void UIClubsHub::OnRelease() {
  if (G::self->clubs_hub) clubs_hub().ResetLastMessageNotification();
  DeactivateActiveTab();
  UIClubsHubBase::OnRelease();
}

// Membership

Task<bool> UIClubsHub::RefreshMembershipStatus() {
  // The tabs go down before the wait, so none of them works with a club that may be out of date.
  // On failure the window closes itself. False also comes back if the window was closed or
  // disabled during the wait, and the caller must then leave it alone.
  const Ref self(this);
  me = UIClubsHelper::MakeMe();
  DeactivateActiveTab();
  const bool is_known = co_await CheckMyClub();
  if (!is_known) {
    UIClubsHelper::ShowUIError(self);
    if (self) CloseSelf();
    co_return false;
  }
  if (!self || !IsEnabled()) co_return false;
  DeactivateActiveTab();  // another refresh may have ended meanwhile
  // The first two marks change hands: chat and members with a club, create and join without. The
  // casts give both branches of the conditional the common type Tab&.
  Tab& first = my_club ? static_cast<Tab&>(FindTab<ChatTab>()) : FindTab<CreateTab>();
  Tab& second = my_club ? static_cast<Tab&>(FindTab<MembersTab>()) : FindTab<JoinTab>();
  BindTab(first, "mark_01", my_club ? "icon_02" : "icon_01");
  BindTab(second, "mark_02", my_club ? "icon_02" : "icon_01");
  BindTab(FindTab<RatingsTab>(), "mark_03", "");
  BindTab(FindTab<FriendsTab>(), "mark_04", "");
  // A member starts in the chat, the first tab; a player without a club starts with joining, the
  // second.
  ActivateTab(my_club ? first : second, true);
  if (my_club) {
    // The window that asks for the player's name would hide the coins.
    const auto ask_name = [self] {
      if (self) self->ShowNameEnteringIfNeccessary();
    };
    // ask_name runs when the coins window closes, or at once if there are no coins. It holds a Ref
    // because the window may be gone by then.
    UIClubsHelper::GrantFirstTimeJoinRewardIfPossible(limits(), conf(), ask_name);
    TakePrivateJoin();
  }
  co_return true;
}

// FollowMembership leaves the tabs alone while the player's club is the one that they show.
Task<void> UIClubsHub::FollowMembership() {
  const Ref self(this);
  // The id is noted before CheckMyClub replaces my_club, with 0 for no club. A player expelled
  // from club 7 gives 7 against 0, and the tabs are rebuilt. If the check fails, my_club stays as
  // it was and nothing happens.
  const std::uint32_t shown = my_club ? my_club->id : 0;
  co_await CheckMyClub();
  if (self && shown != (my_club ? my_club->id : 0)) RefreshMembershipStatus().Forget();
}

// False means that the server could not be asked. True says nothing about the window: if it has
// gone, my_club was not renewed, so callers test their own Ref too. The flag is redrawn only while
// the header belongs to the club and not to a tab.
Task<bool> UIClubsHub::CheckMyClub() {
  const Ref self(this);
  if (!co_await clubs_hub().CheckMyLastClub()) co_return false;
  if (!self) co_return true;
  my_club = clubs_hub().last_club;
  if (header_is_club) UpdateUIFlag();
  co_return true;
}

// Without a club nothing is sent, and the failure is told just the same. On success the result
// comes back without waiting for the refresh, and it is true even if the window has closed.
Task<bool> UIClubsHub::ChangeCurrentClubInfo(ClubInfo info) {
  const Ref self(this);
  RPC_CLUB_CHANGE_INFO call;
  call.req.info = std::move(info);
  if (!my_club || !co_await clubs_api->Call(call)) {
    if (self) TellFailure(call);
    co_return false;
  }
  if (self) RefreshMembershipStatus().Forget();
  co_return true;
}

// Only a member with neither a Facebook connection nor a name is asked. The name is stored even if
// the window has closed by then. Both ways end in a refresh, which makes me anew with the new name
// and avatar.
void UIClubsHub::ShowNameEnteringIfNeccessary() {
  if (!my_club || G::self->FacebookIsConnected() || G::self->player_profile->HasName()) return;
  AskPlayersName(G::self->player_profile->name, [self = Ref(this)](const std::string& name) {
    const auto tell_others = [self] {
      if (self) self->RefreshMembershipStatus().Forget();
    };
    G::self->player_profile->SetName(name);
    if (G::self->player_profile->HasAvatar())
      tell_others();
    else
      AskPlayersAvatar(name, tell_others);
  });
}

// With no active tab the cast of a null pointer gives null, and the answer is Clubs.
EnumJoinClubFunnelOpenUI UIClubsHub::GetOpenUIAnalyticsEvent() const {
  return dynamic_cast<const RatingsTab*>(active) ? EnumJoinClubFunnelOpenUI::Rating : EnumJoinClubFunnelOpenUI::Clubs;
}

// Tabs

// The icon is that of the tab that may stand in this place; empty: there is only one.
void UIClubsHub::BindTab(Tab& tab, const std::string& path, const std::string& icon) {
  const Place mark = PanelPart("marks_tgl/" + path);
  for (const char* state : {"image_off", "image_on"}) {
    const Place image = mark[state];
    for (const char* other : {"icon_01", "icon_02"})
      if (!icon.empty()) image[other].Show(icon == other);
    image["title_text"].Write(tab.GetName());
  }
  // Two tabs take turns on one mark, so the handlers of the earlier binding must go before the new
  // one is added. Otherwise a press would reach both tabs.
  tab.mark_button = &mark.As<Toggle>();
  tab.mark_button->on_changed.RemoveAdded();
  tab.mark_button->on_changed.Add([this, &tab](bool on) { OnClickTab(tab, on); });
  ActivateTab(tab, false);
}

// Switches a tab from code and brings its mark into line. Switching on also takes down the tab
// that was active; switching off leaves active as it is, and DeactivateActiveTab resets it
// afterwards.
void UIClubsHub::ActivateTab(Tab& tab, bool on) {
  if (on && &tab == active) return;
  if (on && active) {
    // active is emptied before the old mark goes off. If the mark reports this to OnClickTab, the
    // tab no longer counts as active and is not switched off twice.
    Tab& last = *std::exchange(active, nullptr);
    last.Activate(false);
    last.mark_button->Set(false);
  }
  if (on || &tab == active) tab.Activate(on);
  if (on) active = &tab;
  if (tab.mark_button && tab.mark_button->IsOn() != on) tab.mark_button->Set(on);
}

// Answers a mark that has changed. If the tab is already in the wanted state, as after ActivateTab
// has set active, there is nothing to do: for the active tab and on = true, both sides are true.
void UIClubsHub::OnClickTab(Tab& tab, bool on) {
  if ((&tab == active) == on) return;
  if (&tab != active && active) active->Activate(false);
  tab.Activate(on);
  if (on) active = &tab;
}

// Handlers are removed before the marks are set, so switching them off doesn't come back through
// OnClickTab. active is cleared last, because ActivateTab needs it to find the tab to take down.
// It may be called again when nothing is active.
void UIClubsHub::DeactivateActiveTab() {
  for (const char* popup : {"hide_message", "invitation", "gifts_message", "gifts_message_down"})
    Part(SCREEN + popup).Hide();
  for (const auto& tab : tabs) {
    if (tab->mark_button) tab->mark_button->on_changed.RemoveAdded();
    ActivateTab(*tab, false);
  }
  active = nullptr;
}

void UIClubsHub::Tab::ShowParts(std::initializer_list<const char*> paths, bool show) {
  for (const char* path : paths) Part(path).Show(show);
}

void UIClubsHub::Tab::Caption(const char* button, std::string text) const {
  ui.PanelPart(button)["image/text"].Write(std::move(text));
}

// The header

void UIClubsHub::UpdateUIFlag() {
  // Without a club the default flag is drawn, the title is empty and the flag takes no presses, so
  // ShowMyClub can't be started from it.
  if (my_club)
    UIClubsHelper::FillFlag(PanelPart(FLAG_IMAGE), conf(), my_club->flag);
  else
    PanelPart(FLAG_IMAGE).Draw(conf().default_flag, SpriteFit::PreserveHeight);
  PanelPart("flag_title_text").Write(my_club ? Label::Literal(my_club->name) : "");
  PanelPart("flag").As<Image>().takes_pointer = my_club.has_value();
}

// With show set, a tab puts its own icon and title in place of the club's. header_is_club then
// keeps CheckMyClub from drawing over them. With show off, the title written here is replaced at
// once by UpdateUIFlag.
void UIClubsHub::ShowTabHeader(const std::string& icon, const std::string& title, bool show) {
  header_is_club = !show;
  PanelPart("flag/image/" + icon).Show(show);
  PanelPart(FLAG_IMAGE).Show(!show);
  PanelPart("flag_title_text").Write(title);
  PanelPart("flag").As<Image>().takes_pointer = false;
  if (!show) UpdateUIFlag();
}

// Members may have come and gone since the window opened, and the player may have been expelled.
Task<void> UIClubsHub::ShowMyClub() {
  const Ref self(this);
  // The page opens after the check, so that my_club has been renewed by then if the server
  // answered.
  ActivateTab(FindTab<MembersTab>(), true);
  co_await FollowMembership();
  if (self) UIClubAboutMine::Open(*this);
}

// Windows and messages

void UIClubsHub::ShowFloater(std::string text) {
  UIClubsHelper::ShowFloatingMessage(Owner(), ANIM + "/club_dialog_pivot", std::move(text));
}

// The source for analytics is taken now, from the tab that is active at the request, not when the
// page opens. force_exit keeps its default of false.
void UIClubsHub::OpenInfo(std::uint32_t club_id) {
  UIClubsHelper::OpenInfo(clubs_hub(), {.opener = this,
                                        .club_id = club_id,
                                        .me = me,
                                        .ui_hub = this,
                                        .open_ui_analytics_event = GetOpenUIAnalyticsEvent()});
}

void UIClubsHub::ShowUIClubsSearch() {
  UIClubSearch::Open(*this, {});
}

void UIClubsHub::ShowUIGifts() {
  CloseSelf();
  UIClubGifts::Open();
}

// Popups

// OpenPopup keeps a popup on the screen, also beside a row that is half out of sight.
void UIClubsHub::OpenPopup(Place popup, SceneObject& anchor) {
  // The offset applies in the parent's coordinates, so the anchor's position is converted before
  // it is added.
  constexpr Vec3 BESIDE{50, -70, 0};
  popup.Show();
  auto& animator = popup.As<Animator>();
  if (!IsOpen(animator)) animator.Play("open");
  Vec3 position = popup->Parent()->transform.PointToLocal(anchor.transform.Position()) + BESIDE;
  const Rect screen = AsComponent<RectTransform>(*popup->Parent()).LocalRect();
  const Place plate = popup["hide_message_anim"];
  const Rect room = plate.As<RectTransform>().LocalRect();
  const float centre = plate->transform.LocalPosition().y;
  // The plate, not the popup's pivot, must stay inside the parent. With a parent from -400 to 400,
  // a plate from -60 to 60 and its centre at 20, the popup may stand between -360 and 320; one
  // wanted at -420 is lifted to -360. The plate must not be taller than the parent, because
  // std::clamp needs its bounds in order. Sideways nothing is limited.
  position.y = std::clamp(position.y, screen.y - centre - room.y, screen.Top() - centre - room.Top());
  popup->transform.SetLocalPosition(position);
  popup["hide_message_anim/background_tap"].OnPress([popup] { popup.Hide(); });
}

void UIClubsHub::ShowHideContextPopup(SceneObject& anchor, std::string title, std::string button_title,
                                      std::function<void()> on_button) {
  const Place popup = Part(SCREEN + "hide_message");
  OpenPopup(popup, anchor);
  popup["hide_message_anim/text"].Write(std::move(title));
  popup["hide_message_anim/hide_btn/image/text"].Write(std::move(button_title));
  // The popup hides before the action runs, so an action that opens it again is not undone.
  // on_button must not be empty, since it is called untested.
  popup["hide_message_anim/hide_btn"].OnPress([popup, on_button] {
    popup.Hide();
    on_button();
  });
}

void UIClubsHub::ShowInviteContextPopup(SceneObject& anchor, std::string invite_title, std::function<void()> on_invite,
                                        std::string look_title, std::function<void()> on_look) {
  const Place popup = Part(SCREEN + "invitation");
  OpenPopup(popup, anchor);
  // An empty action hides its button, so one popup serves rows that offer one thing or both.
  const auto offer = [&](const char* name, std::string caption, std::function<void()> action) {
    const Place button = popup[std::string("hide_message_anim/plate/") + name];
    button.Show(action != nullptr);
    button["image/text"].Write(std::move(caption));
    button.OnPress([popup, action] {
      popup.Hide();
      action();
    });
  };
  offer("invite_btn", std::move(invite_title), std::move(on_invite));
  offer("look_btn", std::move(look_title), std::move(on_look));
}

// The player may have taken the lives already, or the mail may not have brought them yet.
Task<void> UIClubsHub::ActivateGiftMessage(Ref<SceneObject> bubble, std::uint32_t lives_received) {
  const Ref self(this);
  if (lives_received != 0) co_await clubs_hub().CheckNewGifts();
  if (!self || !bubble) co_return;
  const bool has_lives = lives_received != 0 && clubs_hub().gifts.HasUnclaimedLifes();
  const Place popup = UIClubsHelper::OpenGiftMessage(Part("club_screen_anchor"), *bubble);
  const Place content = popup["gifts_message_anim"];
  content["plate_01"].Show(has_lives);
  content["plate_02"].Show(!has_lives);
  content["text"].Write(L::T(has_lives ? "Жизни можно забрать из подарков" : "Подождите, пока вам не пришлют жизни"));
  const Place pick_up = content["pick_up_btn"];
  pick_up.Show(has_lives);
  pick_up["image/text"].Write(L::T("Забрать"));
  pick_up.OnPress([this] { ShowUIGifts(); });
  content["background_tap"].OnPress([this] { HideGiftMessage(); });
}

void UIClubsHub::HideGiftMessage() {
  UIClubsHelper::CloseGiftMessages(Part("club_screen_anchor"));
}

// The window's parts, and the data behind them

Place UIClubsHub::PanelPart(std::string_view path) {
  // An empty path means the panel itself; "flag" becomes
  // "club_screen_anchor/club_screen_anim/flag".
  return Part(path.empty() ? ANIM : ANIM + "/" + std::string(path));
}
const ConfClubs& UIClubsHub::conf() const {
  return clubs_hub().config();
}
// The hub must exist, since the pointer is not tested here. Code that may run during a restart
// looks at G::self->clubs_hub first, as OnRelease does; conf() depends on the same rule.
ClubsHub& UIClubsHub::clubs_hub() const {
  return *G::self->clubs_hub;
}
Limits& UIClubsHub::limits() const {
  return *G::self->limits;
}

}  // namespace game

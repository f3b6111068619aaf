/*
 * Lists the player's Facebook friends with their levels and clubs, and offers to invite them or
 * look at their clubs. Activate shows either the connect button or the friends, from a cache
 * shared by all hubs or from a new fetch. A fetch goes from the social network to the game server
 * for player ids, then to the clubs server for clubs, and ShowEntries draws the merged result.
 * After each wait the code checks that the hub still lives before touching it, and the visits
 * counter keeps late answers from drawing.
 */
#include "clubs/tabs/friends_tab.h"

#include <algorithm>
#include <utility>

#include "account/profile/player_profile.h"
#include "account/social/facebook_network_mock.h"
#include "account/social/social_extensions.h"
#include "account/social/social_player_manager.h"
#include "account/social/social_sdk.h"
#include "analytics/game_analytics.h"
#include "analytics/stats_util.h"
#include "clubs/clubs_hub.h"
#include "clubs/windows/member_pictures.h"
#include "clubs/windows/ui_club_gifts.h"
#include "clubs/windows/ui_club_send_life.h"
#include "clubs/windows/ui_clubs_helper.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "common/settings.h"
#include "core/log.h"
#include "engine/canvas/label.h"
#include "net/server_api.h"
#include "progression/inventory/limits.h"
#include "records/net/club_calls.h"
#include "records/net/social_calls.h"
#include "ui/loading/ui_spinner.h"
#include "ui/place.h"

namespace game {
namespace {

constexpr const char* LIST = "club_friends_scroll_view";

}  // namespace

UIClubsHub::FriendsTab::FriendsTab(UIClubsHub& ui)
    : Tab(ui),
      fb(*G::self->facebook()),
      plr_tpl(Part("club_friends_scroll_view/viewport/bubbles/bubble_01")),
      me_tpl(Part("club_friends_scroll_view/viewport/bubbles/bubble_02")) {
  // The two bubbles serve only as templates for CloneTpl and stay inactive; the rows shown are
  // their copies.
  plr_tpl->SetActive(false);
  me_tpl->SetActive(false);
  Part("connect_facebook/text").Write(L::T("Подключитесь к Facebook, чтобы обмениваться жизнями с друзьями"));
  Part("connect_facebook/btn_connect").OnPress([this] { FacebookLogin(); });
  Caption("connect_facebook/btn_connect", L::T("Подключиться"));
  Part("btn_send_message").OnPress([&ui] { UIClubSendLife::Open(ui, friends_cache); });
  Caption("btn_send_message", L::T("Отправить /note lives to friends"));
  Part("btn_accept_message").OnPress([] { UIClubGifts::Open(); });
  Caption("btn_accept_message", L::T("Принять /note lives from friends"));
}

std::string UIClubsHub::FriendsTab::GetName() const {
  return L::T("Друзья");
}

void UIClubsHub::FriendsTab::Activate(bool on) {
  // Counted on opening and on closing alike, so a wait begun before either finds a different
  // number and draws nothing.
  ++visits;
  if (on) UIClubsHelper::CloseMsgError(ui.connection_indicator());
  ClearEntries();
  ShowParts({"btn_send_message", "btn_accept_message", LIST, "connect_facebook"}, false);
  // These corners go the other way from the tab: hidden while it is open and back when it closes.
  ShowParts(
      {"album/image_05/decor_tl", "album/image_05/decor_tr", "album/image_05/decor_bl", "album/image_05/decor_br"},
      !on);
  ui.ShowTabHeader("friends_icon", L::T("Друзья"), on);
  if (!on) return;
  if (fb.IsLoggedIn() && HasPermissionFriends()) return GetFacebookFriends();
  // A login without the friends permission is of no use here, so it is ended and the connect
  // button is offered again.
  if (fb.IsLoggedIn()) fb.LogOut();
  Part("connect_facebook").Show();
}

// The social network

bool UIClubsHub::FriendsTab::HasPermissionFriends() {
  if (FacebookNetworkMock::IsEnabled()) return true;
  // Without a device SDK or a current token there is no permission, and the player has to connect.
  const auto token = SocialSdk::device ? SocialSdk::device->CurrentAccessToken() : std::nullopt;
  return token && std::ranges::find(token->permissions, "user_friends") != token->permissions.end();
}

// The root's login also tells the servers who the player is in the network, or their friends would not find them.
void UIClubsHub::FriendsTab::FacebookLogin() {
  UISpinnerBase::Push();
  G::self->FacebookLogin([this, self = Ref(&ui)](RequestStatus status) {
    if (self) FacebookOnLogin(status);
    // Outside the check on purpose: the spinner was pushed before the login and has to be popped
    // even if the hub is gone.
    UISpinnerBase::Pop();
  });
}

void UIClubsHub::FriendsTab::FacebookOnLogin(RequestStatus status) {
  if (status == RequestStatus::Success) GetFacebookFriends();
  if (status == RequestStatus::Cancelled) UIClubsHelper::ShowUIError(Ref(&ui));  // the root tells of errors
}

void UIClubsHub::FriendsTab::GetFacebookFriends() {
  // The cache counts only for the same network account and the same club, with 0 for no club.
  // Fetched at 1000, it is still shown at 1059, as 59 is not over CACHE_SEC, and fetched again at
  // 1060.
  const bool is_known = friends_of == fb.GetId() && friends_club == (ui.my_club ? ui.my_club->id : 0);
  if (!is_known || G::GetTimeStamp() - friends_last_fetch_stamp > CACHE_SEC)
    RequestFacebookFriends().Forget();
  else
    ShowEntries(friends_cache).Forget();
}

Task<void> UIClubsHub::FriendsTab::RequestFacebookFriends() {
  const Ref self(&ui);
  const int visit = visits;
  UISpinnerBase::Push();
  const bool is_done = co_await FetchFacebookFriends();
  UISpinnerBase::Pop();
  // A fetch that outlasts its visit isn't drawn, but it has filled the cache for the next one.
  if (is_done && self && visit == visits) ShowEntries(friends_cache).Forget();
}

// Returns true if the caller must stop, after telling the player and the log. It uses the hub, so
// callers test self first.
bool UIClubsHub::FriendsTab::CheckProfileRequestError(RequestStatus status, const char* request) {
  if (status == RequestStatus::Success) return false;
  UIClubsHelper::ShowUIError(Ref(&ui));
  Log::Error("[CALL] fb." + std::string(request) +
             ", STATUS: " + (status == RequestStatus::Cancelled ? "Cancelled" : "Error"));
  return true;
}

Task<bool> UIClubsHub::FriendsTab::FetchFacebookFriends() {
  const Ref self(&ui);
  // The permissions are read from the current token, so the refresh has to come before the check
  // below.
  co_await SocialExtensions::RequestRefreshCurrentAccessTokenAsync(fb);
  if (!self) co_return false;
  if (!HasPermissionFriends()) {
    fb.LogOut();
    // A successful login starts a new fetch through FacebookOnLogin, so this one ends as not done.
    FacebookLogin();
    co_return false;
  }
  std::vector<SocNetPerson> persons;
  const std::vector<std::string> me{fb.GetId()};
  // Both requests take the same list, the player's own profile first.
  const RequestStatus own = co_await SocialExtensions::RequestUserProfilesAsync(fb, me, persons);
  if (!self || CheckProfileRequestError(own, "RequestUserProfilesAsync")) co_return false;
  const RequestStatus others = co_await SocialExtensions::RequestMyFriendsAsync(fb, persons);
  if (!self || CheckProfileRequestError(others, "RequestMyFriendsAsync")) co_return false;
  std::optional<Friends> friends = co_await MapFacebookFriendsToPlayers(std::move(persons));
  if (!self || !friends) co_return false;
  // The cache and its three keys change together, with no wait between them and only after every
  // step has succeeded. A failure leaves the former list and its time stamp in place.
  friends_cache = std::move(*friends);
  // The id the request was made with, not the one the network has now, labels the list.
  friends_of = me.front();
  friends_club = ui.my_club ? ui.my_club->id : 0;
  friends_last_fetch_stamp = G::GetTimeStamp();
  co_return true;
}

Task<std::optional<UIClubsHub::FriendsTab::Friends>> UIClubsHub::FriendsTab::MapFacebookFriendsToPlayers(
    std::vector<SocNetPerson> persons) {
  return FacebookNetworkMock::IsEnabled() ? MapFacebookFriendsToPlayersMock(std::move(persons))
                                          : MapFacebookFriendsToPlayersImpl(std::move(persons));
}

Task<std::optional<UIClubsHub::FriendsTab::Friends>> UIClubsHub::FriendsTab::MapFacebookFriendsToPlayersImpl(
    std::vector<SocNetPerson> persons) {
  constexpr double TIMEOUT = 3;
  const Ref self(&ui);
  RPC_GET_IDS_BY_SOC_IDS ids;
  for (const SocNetPerson& person : persons) ids.req.soc_ids.push_back(person.id);
  const bool are_known = co_await G::self->server_api->Call(ids, TIMEOUT);
  if (!self) co_return std::nullopt;
  if (!are_known) {
    UIClubsHelper::ShowUIError(self);
    co_return std::nullopt;
  }
  std::vector<std::uint32_t>& player_ids = ids.rsp.player_ids;
  // Ids belong to persons by index. A short answer is filled up with 0, which counts as not
  // registered, and a long one is cut.
  player_ids.resize(persons.size());
  // Goes backwards because erasing shifts what follows. With ids 7, 0, 9 the middle person and id
  // go at index 1, and index 0 still points at the first. Both lists are cut alike to keep their
  // indexes matched.
  for (std::size_t i = persons.size(); i-- > 0;) {
    if (player_ids[i] != 0 || Settings::FACEBOOK_INCLUDE_UNREGISTERED_FRIENDS) continue;
    persons.erase(persons.begin() + std::ptrdiff_t(i));
    player_ids.erase(player_ids.begin() + std::ptrdiff_t(i));
  }
  RPC_CLUB_GET_MEMBERS_BY_IDS call;
  call.req.ids = player_ids;
  const bool are_there = co_await ui.clubs_api->Call(call);
  if (!self) co_return std::nullopt;
  if (!are_there) {
    UIClubsHelper::ShowUIError(self);
    co_return std::nullopt;
  }
  co_return ClubsHelper::MergeAsFriends(persons, player_ids, call.rsp.members);
}

Task<std::optional<UIClubsHub::FriendsTab::Friends>> UIClubsHub::FriendsTab::MapFacebookFriendsToPlayersMock(
    std::vector<SocNetPerson> persons) {
  const std::int64_t my_id = StatsUtil::GetInGamePlayerId();
  Friends friends;
  for (std::size_t i = 0; i < persons.size(); ++i) {
    const bool is_me = persons[i].id == fb.GetId();
    ClubsHelper::Friend& one = friends.emplace_back();
    one.person = persons[i];
    // Makes up ids below the player's own. If that is 100, the persons at index 1 and 2 get 98 and
    // 97; the extra 1 keeps index 0 from repeating 100, and small results stop at 0.
    one.player_id = std::uint32_t(is_me ? my_id : std::max<std::int64_t>(0, my_id - std::int64_t(i) - 1));
    one.member.name = persons[i].first_name;
    one.member.level = StatsUtil::GetMainPlaythroughM3LevelNumber();
    if (!ui.my_club || ui.my_club->id == 0) continue;
    one.member.club_id = ui.my_club->id;
    one.member.club_flag = ui.my_club->flag;
    one.member.club_name = ui.my_club->name;
  }
  // Makes the mock wait as the real calls do. The hub isn't touched afterwards, and the caller
  // checks that it still lives.
  co_await Seconds{1};
  co_return friends;
}

// Rows

void UIClubsHub::FriendsTab::ClearEntries() {
  // The list is emptied before its rows are destroyed; rows that went with their parent are null
  // and skipped.
  for (const auto& row : std::exchange(entries, {}))
    if (row) row->Destroy();
}

// Takes the friends by value, since another fetch can replace friends_cache during the wait.
Task<void> UIClubsHub::FriendsTab::ShowEntries(Friends friends) {
  const Ref self(&ui);
  const int visit = visits;
  ClearEntries();
  Part("connect_facebook").Hide();
  ShowParts({LIST, "btn_send_message", "btn_accept_message"}, true);
  std::vector<SocialPlayer> players;
  // With unregistered friends included the list may hold ids of 0, so no players are requested and
  // the lookup below gets an empty list.
  if (!Settings::FACEBOOK_INCLUDE_UNREGISTERED_FRIENDS) {
    std::vector<std::uint32_t> ids;
    for (const ClubsHelper::Friend& one : friends) ids.push_back(one.player_id);
    players = co_await SocialPlayerManager::GetSocialPlayers(std::move(ids));
  }
  if (!self || visit != visits) co_return;
  for (std::size_t i = 0; i < friends.size(); ++i)
    AddEntry(friends[i], ClubsHelper::FindSocialPlayer(friends[i], players));
}

void UIClubsHub::FriendsTab::AddEntry(const ClubsHelper::Friend& one, const SocialPlayer& player) {
  // Either id is enough to recognize the player's own row.
  const bool is_me = one.player_id == ui.me.player_id || player.soc_id == fb.GetId();
  const Place row = CloneTpl(is_me ? *me_tpl : *plr_tpl);
  row.Show();
  row.OnPress([this, shown = row, one] { ShowInvitePopup(*shown, one); });
  // The row isn't in entries yet, so the size is its place counted from 0.
  UIClubsHelper::FillPlace(row, "plate", entries.size());
  row["plate/user_name_container/user_name"].Write(is_me ? L::T("Я") : Label::Literal(one.person.first_name));
  row["plate/counter_container_03/title_text"].Write(L::T("уровень"));
  row["plate/counter_container_03/plate/text"].Write(one.member.level == 0 ? "-" : std::to_string(one.member.level));
  UIClubsHelper::FillPlayersClub(row, ui.conf(), one.member);
  MemberPictures::Of(ui).DrawMember(player, row["plate/avatar_container"], false);
  entries.emplace_back(row);
}

// Invitations

void UIClubsHub::FriendsTab::ShowInvitePopup(SceneObject& row, const ClubsHelper::Friend& one) {
  if (one.player_id == ui.me.player_id) return;
  const std::uint32_t club_id = one.member.club_id;
  std::function<void()> invite, look;
  // An action left empty is one that doesn't apply. With the player in club 5, a friend in 8 gets
  // both, a friend in 5 only the look, and a friend without a club only the invitation. If neither
  // applies, no popup opens.
  if (ui.my_club && ui.my_club->id != club_id) invite = [this, id = one.player_id] { SendInvite(id).Forget(); };
  if (club_id != 0) look = [this, club_id] { ui.OpenInfo(club_id); };
  if (invite || look)
    ui.ShowInviteContextPopup(row, L::T("Пригласить в мой клуб"), std::move(invite), L::T("Посмотреть клуб"),
                              std::move(look));
}

Task<void> UIClubsHub::FriendsTab::SendInvite(std::uint32_t player_id) {
  const Ref self(&ui);
  // The limit is kept for each friend apart, so inviting one doesn't block another.
  const LimitId sent{EnumLimit::club_send_invite, player_id};
  if (ui.limits().IsMax(sent)) co_return ui.ShowFloater(L::T("Вы недавно отправили приглашение этому другу"));
  RPC_CLUB_FRIEND_INVITE call;
  call.req.player_ids = {player_id};
  call.req.sender_name = G::self->player_profile->name;
  const bool is_sent = co_await ui.clubs_api->Call(call);
  // Only a sent invitation counts, so a failed one can be tried again at once. Counting goes
  // through G::self, because the hub may have closed meanwhile.
  if (is_sent) {
    GameAnalytics::Event<EventFriendSendInvite>();
    G::self->limits->Inc(sent, G::GetTimeStamp());
  }
  if (self) ui.ShowFloater(L::T(is_sent ? "Приглашение отправлено!" : "Ошибка соединения, попробуйте позже"));
}

}  // namespace game

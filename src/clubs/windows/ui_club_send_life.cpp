/*
 * Lists the friends who can still get a life today and sends one to each ticked friend in a single
 * call. Open stores the hub and the friends, and RefreshEntries filters them, fetches their player
 * data and builds one row for each. The row toggles and the "select all" toggle follow each other,
 * while Update shows the send button only if something is ticked. Send then reads the toggles and,
 * once the server has agreed, counts the gifts against the limits that FilterFriends checks next
 * time.
 */
#include "clubs/windows/ui_club_send_life.h"

#include <algorithm>

#include "account/profile/player_profile.h"
#include "account/social/facebook_network.h"
#include "account/social/social_player_manager.h"
#include "analytics/game_analytics.h"
#include "clubs/clubs_hub.h"
#include "clubs/windows/member_pictures.h"
#include "clubs/windows/ui_clubs_helper.h"
#include "clubs/windows/ui_clubs_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "common/settings.h"
#include "progression/inventory/limits.h"
#include "records/net/club_calls.h"
#include "records/progression/stock_enums.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

const std::string SEND_PANEL = "club_send_life_anchor/club_send_life_anim/";
const std::string TEMPLATE = SEND_PANEL + "gift_list_scroll_view/viewport/bubbles/bubble_01";

}  // namespace

void UIClubSendLife::Open(UIClubsHub& hub, Friends friends) {
  // The fields are filled after OpenSync returns, yet Start needs hub and friends through
  // RefreshEntries. Start therefore has to run later, not within OpenSync.
  auto& window = UI::OpenSync<UIClubSendLife>();
  window.hub = &hub;
  window.sender_name = G::self->player_profile->name;
  window.friends = std::move(friends);
}

void UIClubSendLife::Start() {
  for (const char* button : {"close_btn", "btn_accessibly"}) Part(SEND_PANEL + button).OnPress([this] { CloseSelf(); });
  Part(SEND_PANEL + "btn_send").OnPress([this] { Send().Forget(); });
  Part(SEND_PANEL + "title/text").Write(L::T("Отправить жизни"));
  Part(SEND_PANEL + "message_text").Write(L::T("Увы, здесь пока никого нет. Вы можете добавить друзей из Facebook."));
  Part(SEND_PANEL + "select_all/container/text").Write(L::T("Выбрать все"));
  Part(SEND_PANEL + "btn_send/image/image/text").Write(L::T("Отправить"));
  Part(SEND_PANEL + "all_gifts_sent/text_plate/text")
      .Write(
          L::T("Сегодня вы уже отправили подарки всем своим друзьям. Вы снова сможете отправить им жизнь уже завтра!"));
  Part(SEND_PANEL + "btn_accessibly/image/image/text").Write(L::T("Понятно"));
  toggle_all = &Part(SEND_PANEL + "select_all/container/plate/mark").As<Toggle>();
  toggle_all->on_changed.Add([this](bool on) { SelectAll(on); });
  for (const char* part :
       {"message_text", "all_gifts_sent", "btn_accessibly", "select_all", "btn_send", "gift_list_scroll_view"})
    Part(SEND_PANEL + part).Hide();
  Part(TEMPLATE).Hide();
  RefreshEntries().Forget();
}

void UIClubSendLife::Update() {
  // As long as there are no rows, the button stays as Start and RefreshEntries have left it.
  if (!entries.empty())
    Part(SEND_PANEL + "btn_send").Show(std::ranges::any_of(entries, [](const Entry& entry) {
      return entry.toggle->IsOn();
    }));
}

// Drops the player's own entry, recognised by player id or Facebook id, and splits the rest by the
// gift limit, which is kept per recipient. The list is walked backwards: friends A, B, C with B at
// the limit give {C, A} and 1. An own entry counts in neither part.
std::pair<UIClubSendLife::Friends, int> UIClubSendLife::FilterFriends() const {
  Friends free;
  int sent = 0;
  for (auto one = friends.rbegin(); one != friends.rend(); ++one) {
    if (one->player_id == hub->me.player_id || one->person.id == G::self->facebook()->GetId()) continue;
    if (hub->limits().IsMax({EnumLimit::club_send_friend_gift, one->player_id}))
      ++sent;
    else
      free.push_back(*one);
  }
  return {free, sent};
}

Task<void> UIClubSendLife::RefreshEntries() {
  const Ref self(this);
  const auto [free, sent] = FilterFriends();
  std::vector<SocialPlayer> players;
  // If unregistered friends are included, or nobody is left to send to, nothing is fetched and the
  // lookup below works on an empty list.
  if (!Settings::FACEBOOK_INCLUDE_UNREGISTERED_FRIENDS && !free.empty()) {
    std::vector<std::uint32_t> ids;
    for (const ClubsHelper::Friend& one : free) ids.push_back(one.player_id);
    players = co_await SocialPlayerManager::GetSocialPlayers(std::move(ids));
  }
  // Window or hub may have closed during the fetch, and AddEntry reads the hub's configuration.
  if (!self || !hub) co_return;
  for (std::size_t i = 0; i < free.size(); ++i) AddEntry(free[i], ClubsHelper::FindSocialPlayer(free[i], players));
  const auto show = [this](std::initializer_list<const char*> parts, bool is_shown) {
    for (const char* part : parts) Part(SEND_PANEL + part).Show(is_shown);
  };
  // One of three states is shown. No free friends and 0 sent gives the empty message, no free
  // friends and 2 sent gives the "all sent" plate with its button, and any free friend gives the
  // list.
  show({"message_text"}, free.empty() && sent == 0);
  show({"all_gifts_sent", "btn_accessibly"}, free.empty() && sent > 0);
  show({"select_all", "btn_send", "gift_list_scroll_view"}, !free.empty());
  SelectAll(true);
}

void UIClubSendLife::AddEntry(const ClubsHelper::Friend& one, const SocialPlayer& player) {
  const Place row = CloneTpl(Part(TEMPLATE));
  row.Show();
  row["plate/counter_container_03/title_text"].Write(L::T("уровень"));
  row["plate/counter_container_03/plate/text"].Write(one.member.level == 0 ? "-" : std::to_string(one.member.level));
  row["plate/user_name_container/user_name"].Write(Label::Literal(one.person.full_name));
  UIClubsHelper::FillPlayersClub(row, hub->conf(), one.member);
  MemberPictures::Of(*this).DrawMember(player, row["plate/avatar_container"], false);
  auto& toggle = row["plate/counter_container_01/plate/mark"].As<Toggle>();
  toggle.on_changed.Add([this](bool) { OnRowToggleChange(); });
  entries.push_back({one, &toggle});
}

// Setting a row can already call OnRowToggleChange through its handler. The call at the end
// settles "select all" once the rows all have their final state.
void UIClubSendLife::SelectAll(bool on) {
  for (const Entry& entry : entries) entry.toggle->Set(on);
  OnRowToggleChange();
}

// The change has to be silent. With three rows ticked, unticking one turns "select all" off; if
// that fired its own handler, SelectAll(false) would untick the other two as well.
void UIClubSendLife::OnRowToggleChange() {
  UIExtensions::SetOnSilent(*toggle_all,
                            std::ranges::all_of(entries, [](const Entry& entry) { return entry.toggle->IsOn(); }));
}

Task<void> UIClubSendLife::Send() {
  const Ref self(this);
  RPC_CLUB_GIFT call;
  call.req.from_friend = true;
  call.req.sender_name = sender_name;
  call.req.items_count = 1;
  call.req.gift_type = std::uint32_t(EnumClubGiftType::LIFE);
  call.req.item_proto_id = std::uint32_t(EnumStock::M3_LIFE);
  // Entries with player id 0 are left out even when ticked, as there is no player to address. If
  // no id remains, nothing is sent and the window stays open.
  for (const Entry& entry : entries)
    if (entry.toggle->IsOn() && entry.one.player_id != 0) call.req.player_ids.push_back(entry.one.player_id);
  if (call.req.player_ids.empty() || !hub) co_return;
  if (!co_await hub->clubs_api->Call(call)) co_return UIClubsHelper::ShowUIError(self);
  // Limits and analytics are updated only after the call has succeeded, so a failed one uses up
  // nobody's gift. This works from the request, a local of the coroutine, and so does not depend
  // on the window still being open.
  for (const std::uint32_t id : call.req.player_ids) {
    GameAnalytics::Event<EventFriendSendGift>();
    G::self->limits->Inc({EnumLimit::club_send_friend_gift, id}, G::GetTimeStamp());
  }
  if (self) CloseSelf();
}

}  // namespace game

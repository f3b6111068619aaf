/*
 * Shows a club's facts and members and lets the player join it or ask to join. Open hands over the
 * club and the request; Start draws the facts and the join button and begins to load the members.
 * A press runs OnJoin, which checks the conditions, leaves the current club if the request allows
 * it, and goes on to Join for an open club or RequestJoinPrivate for others. The window may be
 * closed while these wait for the servers, so they hold a Ref to it and test that before using its
 * state again.
 */
#include "clubs/windows/ui_club_about_generic.h"

#include <algorithm>
#include <utility>

#include "account/social/socnet_ids_mapping.h"
#include "analytics/game_analytics.h"
#include "clubs/clubs_helper.h"
#include "clubs/clubs_hub.h"
#include "clubs/windows/member_pictures.h"
#include "clubs/windows/ui_clubs_hub_base.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "match3/flow/level_sequence_manager.h"
#include "progression/inventory/limits.h"
#include "records/clubs/settings.h"
#include "records/net/club_calls.h"
#include "ui/place.h"
#include "ui/ui.h"

namespace game {
namespace {

const std::string ABOUT_PAGE = "club_about_scroll_pivot/club_about_scroll_anim/";
const std::string ROWS = ABOUT_PAGE + "club_team_scroll_view/viewport/bubbles/";

// JoinErrorText tells the player why the servers refused a request, and is null when they granted it.
const char* JoinErrorText(Error_CLUB_JOIN error) {
  switch (error) {
    case Error_CLUB_JOIN::NONE: return nullptr;
    case Error_CLUB_JOIN::ALREADY_MEMBER: return "Вы уже являетесь участником клуба";
    case Error_CLUB_JOIN::NO_FREE_SLOT: return "В клубе максимальное количество участников";
    case Error_CLUB_JOIN::NO_CLUB: return "Невозможно получить информацию о клубе в данный момент";
    case Error_CLUB_JOIN::PRIVATE_ONLY: return "Невозможно вступить в закрытый клуб";
  }
  // Reached by a value outside the enumerators above, such as one that a newer server might send.
  return "Неизвестная ошибка, попробуйте, пожалуйста, еще раз!";
}

const char* RequestErrorText(Error_CLUB_JOIN_PRIV error) {
  switch (error) {
    case Error_CLUB_JOIN_PRIV::NONE:
    case Error_CLUB_JOIN_PRIV::ALREADY_MEMBER:
    case Error_CLUB_JOIN_PRIV::NO_FREE_SLOT:
    // The cast goes by number, so these four enumerators must have the same values in both enums.
    case Error_CLUB_JOIN_PRIV::NO_CLUB: return JoinErrorText(Error_CLUB_JOIN(error));
    case Error_CLUB_JOIN_PRIV::TOO_MANY_REQS: return "Превышен лимит по заявкам на вступление. Попробуйте позже.";
    case Error_CLUB_JOIN_PRIV::NOT_PRIVATE: break;
  }
  return "Неизвестная ошибка, попробуйте, пожалуйста, еще раз!";
}

// FindOwnClub asks the servers, who may know of a newer one: a private club has said yes, or the answer to an earlier
// attempt was lost.
Task<std::uint32_t> FindOwnClub() {
  if (!co_await G::self->clubs_hub->CheckMyLastClub()) co_return 0;
  const std::optional<ClubInfo>& own = G::self->clubs_hub->last_club;
  // 0 stands for no club; Join compares the result with the id it asked for.
  co_return own ? own->id : 0;
}

}  // namespace

void UIClubAboutGeneric::Open(ClubInfo club, UIClubsHelper::InfoRequest request,
                              std::function<void(bool joined)> on_close) {
  const auto init = [club = std::move(club), request = std::move(request), on_close](UIClubAboutGeneric& window) {
    window.club = club;
    window.request = request;
    // joined is read when the window closes and not now, so Join must set it before it calls
    // CloseSelf.
    if (on_close) window.AddCloseCb([&window, on_close] { on_close(window.joined); });
  };
  UI::OpenAsync<UIClubAboutGeneric>({.init = init}).Forget();
}

void UIClubAboutGeneric::Start() {
  Part(ABOUT_PAGE + "close_btn").OnPress([this] { CloseSelf(); });
  Part(ABOUT_PAGE + "title/text").Write(L::T("О клубе"));
  for (const char* part : {"club_dialog_pivot", "connection_indicator"}) Part(ABOUT_PAGE + part).Hide();
  ShowFacts();
  Part(ABOUT_PAGE + "green_btn").OnPress([this] { OnJoin().Forget(); });
  UpdateJoinButtonAndRequestStatus();
  for (const char* tpl : {"bubble_01", "bubble_04"}) Part(ROWS + tpl).Hide();
  GetMembers().Forget();
}

bool UIClubAboutGeneric::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIClubAboutGeneric::ShowFacts() {
  const ConfClubs& conf = G::self->clubs_hub->config();
  UIClubsHelper::FillFacts(
      Part("club_about_scroll_pivot/club_about_scroll_anim"), conf, club,
      {.level = "level/level", .total = "total_score/total_score", .help = "help_score/help_score"});
}

// The way in

void UIClubAboutGeneric::UpdateJoinButtonAndRequestStatus() {
  const Place button = Part(ABOUT_PAGE + "green_btn");
  // Both are hidden first, so each early return below leaves the button hidden, and a status text
  // from an earlier call doesn't stay.
  button.Hide();
  Part(ABOUT_PAGE + "text").Hide();
  const std::optional<ClubInfo>& own = G::self->clubs_hub->last_club;
  // In the player's own club there is nothing to offer or explain.
  if (own && own->id == club.id) return;
  if (own && !request.force_exit)
    return ShowStatus(L::T("Вы уже являетесь участником клуба. Выйдите из него, чтобы вступить в другой."));
  if (!request.ui_hub) return;
  const Limits& limits = *G::self->limits;
  // The limits concern requests, which open clubs don't need. The request pending for this club is
  // tested before the daily limit, so a player who has hit both reads about the request.
  if (club.type != ClubType::Open) {
    if (limits.IsMax({EnumLimit::club_priv_club_join_request, club.id}))
      return ShowStatus(L::T("Ваша заявка о вступлении в клуб находится на рассмотрении"));
    if (limits.IsMax(EnumLimit::club_priv_joins_reqs_per_day))
      return ShowStatus(L::T("Достигнут лимит подачи заявок, попробуйте позже"));
  }
  button.Show();
  button["image/text_02"].Write(L::T(club.type == ClubType::Open ? "Вступить" : "Подать заявку"));
}

void UIClubAboutGeneric::ShowStatus(std::string text) {
  Part(ABOUT_PAGE + "text").Show();
  Part(ABOUT_PAGE + "text").Write(std::move(text));
}

void UIClubAboutGeneric::ShowFloater(std::string text) {
  UIClubsHelper::ShowFloatingMessage(Owner(), ABOUT_PAGE + "club_dialog_pivot", std::move(text));
}

void UIClubAboutGeneric::TellRefusal(const char* error) {
  ShowFloater(L::T(error));
  UpdateJoinButtonAndRequestStatus();
  // FindOwnClub may just have discovered a club of which the hub window doesn't know yet.
  if (request.ui_hub && G::self->clubs_hub->last_club) request.ui_hub->OnRefused();
}

void UIClubAboutGeneric::SendFunnelEvent(EnumJoinClubFunnelEvent step) const {
  GameAnalytics::Event(GameAnalytics::MakeEventJoinClubFunnel<EventJoinClubFunnel>(
      step, request.open_ui_analytics_event, std::int32_t(club.type)));
}

Task<void> UIClubAboutGeneric::OnJoin() {
  const Ref self(this);
  // The button was drawn from an earlier state, so membership is checked anew.
  if (G::self->clubs_hub->last_club && !request.force_exit)
    co_return ShowFloater(L::T("Покиньте текущий клуб, чтобы вступить в другой"));
  if (G::self->m3_levels->GetCurrentLevelNumber() < club.min_level)
    co_return ShowFloater(L::T("Ваш уровень слишком мал!"));
  if (request.force_exit && G::self->clubs_hub->last_club) {
    if (IsFull())
      co_return ShowFloater(L::T(JoinErrorText(Error_CLUB_JOIN::NO_FREE_SLOT)));  // or there'd be no way back
    const bool has_left = co_await OnLeave();
    if (!self) co_return;
    if (!has_left) co_return CloseSelf();
  }
  // Sent after the checks, so presses that they turn down aren't counted in the funnel.
  SendFunnelEvent(EnumJoinClubFunnelEvent::UIBtnJoin);
  if (club.type == ClubType::Open)
    co_await Join();
  else
    co_await RequestJoinPrivate();
}

bool UIClubAboutGeneric::IsFull() const {
  // The count came with the club's info and may be old, so the servers can still answer
  // NO_FREE_SLOT.
  return club.members >= G::self->clubs_hub->config().max_members;
}

// The player has agreed by coming from a window that offers a better club.
Task<bool> UIClubAboutGeneric::OnLeave() {
  const Ref self(this);
  Poly<ClubLeaveConfirm> confirm = co_await request.ui_hub->TryLeaveCurrentClub();
  // An empty confirm ends the attempt; the window and the hub are tested again because both may
  // have gone during the wait.
  if (!confirm || !self || !request.ui_hub) co_return false;
  co_return co_await request.ui_hub->LeaveCurrentClubConfirm(std::move(confirm));
}

// A membership that the servers have granted holds, whether or not the window is still there.
Task<bool> UIClubAboutGeneric::Join() {
  const Ref self(this);
  // These are copied before the first wait: request belongs to the window, and the work below goes
  // on without it.
  const Ref ui_hub = request.ui_hub;
  const auto open_ui = request.open_ui_analytics_event;
  RPC_CLUB_JOIN call;
  call.req.club_id = club.id;
  call.req.member = request.me;
  if (!co_await G::self->clubs_hub->api.Call(call)) {
    UIClubsHelper::ShowUIError(self);
    co_return false;
  }
  std::uint32_t own_club = 0;
  // ALREADY_MEMBER can mean success. If club 7 was asked for and FindOwnClub returns 7, the player
  // is in and the code goes on as after a fresh join; 9 or 0 counts as a refusal.
  if (call.rsp.error == Error_CLUB_JOIN::ALREADY_MEMBER) own_club = co_await FindOwnClub();
  const char* const error = JoinErrorText(call.rsp.error);
  if (error && own_club != call.req.club_id) {
    if (self) TellRefusal(error);
    co_return false;
  }
  GameAnalytics::Event<EventJoinClub>();
  // SendFunnelEvent won't do here, since it reads fields of a window that may be gone. OnJoin
  // calls Join for open clubs, hence the fixed type.
  GameAnalytics::Event(GameAnalytics::MakeEventJoinClubFunnel<EventJoinClubFunnel>(
      EnumJoinClubFunnelEvent::Join, open_ui, std::int32_t(ClubType::Open)));
  if (self) {
    joined = true;
    CloseSelf();
  }
  if (ui_hub) ui_hub->OnJoinComplete();
  co_return true;
}

Task<bool> UIClubAboutGeneric::RequestJoinPrivate() {
  const Ref self(this);
  const std::uint32_t club_id = club.id;
  RPC_CLUB_JOIN_PRIV call;
  call.req.club_id = club_id;
  call.req.member = request.me;
  if (!co_await G::self->clubs_hub->api.Call(call)) {
    UIClubsHelper::ShowUIError(self);
    co_return false;
  }
  if (const char* error = RequestErrorText(call.rsp.error)) {
    // The result isn't needed here; the call refreshes last_club, which TellRefusal reads.
    if (call.rsp.error == Error_CLUB_JOIN_PRIV::ALREADY_MEMBER) co_await FindOwnClub();
    if (self) TellRefusal(error);
    co_return false;
  }
  Limits& limits = *G::self->limits;
  // Counted before the window is tested, because the request has gone out either way. The join
  // button reads both limits, and ClubEntry reads this first one.
  limits.Inc({EnumLimit::club_priv_club_join_request, club_id}, G::GetTimeStamp());
  limits.Inc(EnumLimit::club_priv_joins_reqs_per_day, G::GetTimeStamp());
  if (!self) co_return true;
  SendFunnelEvent(EnumJoinClubFunnelEvent::JoinRequest);
  ShowFloater(L::T("Ваша заявка отправлена"));
  UpdateJoinButtonAndRequestStatus();
  co_return true;
}

// Members

Task<void> UIClubAboutGeneric::GetMembers() {
  const Ref self(this);
  RPC_CLUB_GET_MEMBERS call;
  call.req.club_id = club.id;
  const bool are_there = co_await G::self->clubs_hub->api.Call(call);
  if (!self) co_return;
  const Place indicator = Part(ABOUT_PAGE + "connection_indicator");
  if (!are_there) co_return UIClubsHelper::ShowMsgError(indicator);
  UIClubsHelper::CloseMsgError(indicator);
  std::vector<ClubMember>& members = call.rsp.members;
  // Highest level first. Equal levels keep the servers' order: 5a, 9, 5b becomes 9, 5a, 5b.
  std::ranges::stable_sort(members, std::greater{}, &ClubMember::level);
  std::vector<std::uint32_t> ids;
  for (const ClubMember& member : members) ids.push_back(member.player_id);
  // Asked for in one batch, before the rows are drawn.
  G::self->facebook_ids->RequestBatch(std::move(ids));
  for (std::size_t place = 0; place < members.size(); ++place) AddMember(place, members[place]);
}

void UIClubAboutGeneric::AddMember(std::size_t place, const ClubMember& member) {
  const std::uint32_t my_id = request.me.player_id;
  // Leadership is judged by the owner_id of the club passed to Open, not by the member list.
  const bool is_leader = member.player_id == club.owner_id;
  const Place row = CloneTpl(Part(ROWS + (member.player_id == my_id ? "bubble_04" : "bubble_01")));
  row.Show();
  UIClubsHelper::FillPlace(row, "plate", place);
  UIClubsHelper::FillMember(row, member, is_leader, my_id);
  MemberPictures::Of(*this).DrawMember(member, row["plate/avatar_container"], is_leader);
}

}  // namespace game

#include "clubs/chat/chat_tab.h"

#include <algorithm>
#include <utility>

#include "account/social/socnet_ids_mapping.h"
#include "analytics/stats_util.h"
#include "clubs/clubs_hub.h"
#include "clubs/windows/member_pictures.h"
#include "clubs/windows/ui_clubs_helper.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "engine/motion/animator.h"
#include "progression/inventory/limits.h"
#include "ui/place.h"
#include "ui/players/ui_helper.h"

namespace game {
namespace {

constexpr const char* SCROLL_VIEW = "chat_scroll_view_anim";

void Destroy(const Ref<UIClubsHub::ChatTab::MessageRef>& message) {
  if (message) message->Owner().Destroy();
}

}  // namespace

UIClubsHub::ChatTab::ChatTab(UIClubsHub& ui)
    : Tab(ui),
      scroll_rect(&Part(SCROLL_VIEW).As<ScrollView>()),
      msg_tpl(Part("chat_msg_plate")),
      pictures(&MemberPictures::Of(ui)) {
  for (const char* button : {"btn_ask", "btn_ask_lock"}) {
    Part(button).OnPress([this] { AskLife().Forget(); });
    Caption(button, L::T("Попросить"));
  }
  Caption("btn_write", L::T("Написать"));
  Part("btn_write").OnPress([this] { WriteMessage(); });
  const Place templates = Part(std::string(SCROLL_VIEW) + "/viewport/bubbles");
  SetActiveAllChildren(templates, false);
  SetupMsgTpl();
}

std::string UIClubsHub::ChatTab::GetName() const {
  return L::T("Чат");
}

void UIClubsHub::ChatTab::Activate(bool on) {
  ShowParts({"scrolling_plate", "scrolling_plate_curtain", "btn_write", SCROLL_VIEW}, on);
  ClearMessages();
  ++entries;
  is_active = on;
  if (!on) {
    on_connected.Leave();
    on_disconnected.Leave();
    on_packet.Leave();
    msg_field->EndEditing(
        KeyboardStatus::Canceled);  // or half a message would go to a club that has expelled the player
    msg_tpl->SetActive(false);
    return HideAskBtn();
  }
  ClubsAPI& api = *ui.clubs_api;
  on_connected = api.OnConnected().Subscribe([this] { OnConnected(); });
  on_disconnected = api.OnDisconnected().Subscribe([this] { OnDisconnected(); });
  on_packet = api.OnPacket().Subscribe([this](BaseMetaStruct& record) { OnPacket(record); });
  EnterRoom(false).Forget();
  ShowAskBtn();
}

// The room

Task<void> UIClubsHub::ChatTab::EnterRoom(bool after_reconnect) {
  const Ref self(&ui);
  const int entry = ++entries;
  has_entered = false;
  is_returning = after_reconnect;
  if (after_reconnect) {
    const bool is_known = co_await ui.CheckMyClub();
    if (!self || entry != entries) co_return;
    if (!is_known) co_return ConnectAgain();
    if (!ui.my_club) co_return ui.RefreshMembershipStatus().Forget();  // expelled while nobody was connected
  } else {
    UIClubsHelper::CloseMsgError(ui.connection_indicator());
  }
  const std::uint32_t club_id = ui.my_club ? ui.my_club->id : 0;
  RPC_CLUB_ENTER_ROOM call;
  call.req.club_id = club_id;
  call.req.member = ui.me;
  call.req.country = StatsUtil::GetCountryCode();
  const bool is_in = co_await ui.clubs_api->Call(call);
  if (!self || entry != entries) co_return;
  if (!is_in) {
    if (!after_reconnect) {
      Part(SCROLL_VIEW).Hide();
      UIClubsHelper::ShowMsgError(*ui.connection_indicator());
    }
    co_return ConnectAgain();
  }
  is_returning = false;
  has_entered = true;
  Part(SCROLL_VIEW).Show();
  UIClubsHelper::CloseMsgError(ui.connection_indicator());
  members = std::move(call.rsp.members);
  Messages gifts = TakeGifts(call.rsp.history);
  Poly<ClubRoomMessage> unknown_tmnt = FindUnknownTmnt(call.rsp.history);
  ShowHistory(std::move(call.rsp.history), club_id);
  if (unknown_tmnt) Receive(std::move(unknown_tmnt)).Forget();

  std::vector<std::uint32_t> ids;
  for (const ClubMember& member : members) ids.push_back(member.player_id);
  G::self->facebook_ids->RequestBatch(std::move(ids));

  if (gifts.empty()) co_return;
  co_await ui.clubs_hub().CheckNewGifts();
  if (!self || entry != entries) co_return;
  std::erase_if(
      gifts, [this](const auto& gift) { return FindMessage(gift->id) || !IsWanted(*gift.template as<PresentNews>()); });
  Append(gifts);
}

void UIClubsHub::ChatTab::ShowHistory(Messages history, std::uint32_t club_id) {
  ProcessHistory(history);
  const LimitId change{EnumLimit::club_force_change_available, club_id};
  const auto suggests = [](const auto& shown) { return shown->message.template as<ClubRoomMessageForceClubChange>(); };
  if (!ui.is_owner() && ui.limits().IsMax(change) && std::ranges::none_of(messages, suggests)) {
    // It has no time: the device's would count as that of the room's newest message.
    history.emplace_back(ClubRoomMessageForceClubChange());
  }
  // Bubbles that would go at once are not made.
  if (IsAtTheEnd()) CutToNewest(history);
  Append(history);
}

// ConnectAgain breaks the connection off first: it holds when only the login has failed, and nobody would try again.
void UIClubsHub::ChatTab::ConnectAgain() {
  ui.clubs_api->Disconnect();
  is_returning = false;
  OnDisconnected();
}

void UIClubsHub::ChatTab::OnDisconnected() {
  connected = false;
  is_refused |= is_returning;
  has_entered = false;
  if (!is_reconnecting) KeepReconnecting().Forget();
}

Task<void> UIClubsHub::ChatTab::KeepReconnecting() {
  const Ref self(&ui);
  is_reconnecting = true;
  while (self && is_active && !connected) {
    if (!std::exchange(is_refused, false)) ui.clubs_api->Connect().Forget();
    co_await Seconds{RECONNECT_SEC};
  }
  if (self) is_reconnecting = false;
}

void UIClubsHub::ChatTab::OnConnected() {
  if (!std::exchange(connected, true) && !is_returning) EnterRoom(true).Forget();
}

// Messages that come before the room has been entered are dropped: its history will have them.
void UIClubsHub::ChatTab::OnPacket(const BaseMetaStruct& record) {
  const auto* const message = dynamic_cast<const ClubRoomMessage*>(&record);
  if (!message) return;
  const auto* const expelled = dynamic_cast<const ClubRoomMessageExpelled*>(message);
  if (expelled && IsMe(expelled->user_id)) return ui.RefreshMembershipStatus().Forget();
  const auto* const left = dynamic_cast<const ClubRoomMessageLeftMember*>(message);
  if (left && left->user_id == ui.owner_id()) ui.CheckMyClub().Forget();  // it may be the player who leads now
  if (!has_entered || (message->id != 0 && FindMessage(message->id))) return;
  Receive(Poly<ClubRoomMessage>(static_cast<ClubRoomMessage*>(message->clone().release()))).Forget();
}

// Receive first asks for what the message tells of, since nobody else asks for the mail while the window is open, and
// tournaments are asked for less often. A present that the mail has not brought is shown once the room has been entered
// anew: a call that fails breaks the connection.
Task<void> UIClubsHub::ChatTab::Receive(Poly<ClubRoomMessage> message) {
  const Ref self(&ui);
  const int entry = entries;
  const auto* const present = message.as<PresentNews>();
  const auto* const start = message.as<ClubRoomMessageNewTmnt>();
  if (present) co_await ui.clubs_hub().CheckNewGifts();
  if (start && !G::self->tmnt_hub->FindAvailable(start->tmnt_id)) co_await G::self->tmnt_hub->Sync(false);
  if (!self || entry != entries || (present && !IsWanted(*present))) co_return;
  if (message->id == 0 || !FindMessage(message->id)) Append({std::move(message)});  // it may have come twice
}

// Bubbles

// A player who reads further up is left alone.
void UIClubsHub::ChatTab::Append(const Messages& news) {
  const bool follows = IsAtTheEnd();
  for (const auto& message : news) {
    ui.clubs_hub().SetLastReadMessageStamp(message->time_stamp);
    SceneObject* const bubble = MakeBubble(*message);
    if (!bubble) continue;
    auto& holder = bubble->Add<MessageRef>();
    holder.message = message;
    messages.emplace_back(&holder);
    if (auto* animator = bubble->Get<Animator>()) animator->Play("open");
  }
  if (follows) {
    for (; messages.size() > MAX_MESSAGES; messages.erase(messages.begin())) Destroy(messages.front());
    ScrollDown().Forget();
  }
}

bool UIClubsHub::ChatTab::IsAtTheEnd() const {
  constexpr float NEAR = 0.04f;
  const bool fits = scroll_rect->content->Size().y <= scroll_rect->View().Size().y;
  return fits || scroll_rect->VerticalPosition() < NEAR;
}

Task<void> UIClubsHub::ChatTab::ScrollDown() {
  const Ref view = scroll_rect;
  co_await NextFrame{};
  if (view) view->SetVerticalPosition(0);
}

void UIClubsHub::ChatTab::ClearMessages() {
  for (const auto& message : std::exchange(messages, {})) Destroy(message);
}

const ClubMember* UIClubsHub::ChatTab::FindMember(std::uint32_t player_id) const {
  const auto found = std::ranges::find(members, player_id, &ClubMember::player_id);
  return found == members.end() ? nullptr : &*found;
}

UIClubsHub::ChatTab::MessageRef* UIClubsHub::ChatTab::FindMessage(std::uint32_t id) const {
  for (const auto& shown : messages)
    if (shown->message->id == id) return shown.Get();
  return nullptr;
}

// Writing

void UIClubsHub::ChatTab::SetupMsgTpl() {
  msg_tpl->SetActive(false);
  msg_field = &AsComponent<InputField>(*msg_tpl);
  UIHelper::SetupInputPanel(
      ui.PanelPart(""), "chat_msg_plate", "", "", [](const std::string&) {}, "", false);
  // The back key leaves nothing to send; Enter and a tap elsewhere send what was typed.
  msg_field->on_edit_ended.Add([this](const std::string& text) { SendMessage(text).Forget(); });
}

void UIClubsHub::ChatTab::WriteMessage() {
  msg_field->SetText("");
  msg_tpl->SetActive(true);
  msg_field->StartEditing();
  ScrollDown().Forget();
}

void UIClubsHub::ChatTab::FinishWritingMessage() {
  msg_tpl->SetActive(false);
  msg_field->SetText("");
  ScrollDown().Forget();
}

// The text is shown when it comes back as a message of the room.
Task<void> UIClubsHub::ChatTab::SendMessage(std::string text) {
  FinishWritingMessage();
  if (text.empty()) co_return;
  const Ref self(&ui);
  RPC_CLUB_ROOM_SAY call;
  call.req.text = std::move(text);
  if (!co_await ui.clubs_api->Call(call)) co_return UIClubsHelper::ShowUIError(self);
  if (call.rsp.error == Error_CLUB_SAY::BLOCKED)
    UIClubsHelper::ShowMessage(L::T("После поступления жалобы Вы временно не можете отправлять новые сообщения."));
  else if (call.rsp.error != Error_CLUB_SAY::NONE)
    UIClubsHelper::ShowMessage(L::T("Неизвестная ошибка, попробуйте, пожалуйста, еще раз!"));
}

}  // namespace game

/*
 * Shows the members of the player's club, ranked, and lets the owner expel them. Opening the tab
 * first checks that the player still has a club and then fetches the members; after an expulsion
 * only the second step is repeated. Opening and closing both raise visits, and an answer from an
 * earlier visit is dropped. Rows are copies of two templates, one for the player and one for
 * everybody else.
 */
#include "clubs/tabs/members_tab.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "account/social/socnet_ids_mapping.h"
#include "clubs/clubs_hub.h"
#include "clubs/windows/member_pictures.h"
#include "clubs/windows/ui_club_about_mine.h"
#include "clubs/windows/ui_clubs_helper.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "records/clubs/settings.h"
#include "records/net/club_calls.h"
#include "ui/dialogs/ui_yes_no_dialog.h"
#include "ui/place.h"

namespace game {

UIClubsHub::MembersTab::MembersTab(UIClubsHub& ui)
    : Tab(ui),
      plr_tpl(Part("club_team_scroll_view/viewport/bubbles/bubble_01")),
      me_tpl(Part("club_team_scroll_view/viewport/bubbles/bubble_02")) {
  plr_tpl->SetActive(false);
  me_tpl->SetActive(false);
  Part("btn_about_club").OnPress([this] { OnAbout().Forget(); });
  Caption("btn_about_club", L::T("О клубе"));
}

std::string UIClubsHub::MembersTab::GetName() const {
  return L::T("Клуб");
}

void UIClubsHub::MembersTab::Activate(bool on) {
  ShowParts(
      {"scrolling_plate", "scrolling_plate_curtain", "club_team_scroll_view", "club_team_title", "btn_about_club"}, on);
  // The title goes without numbers until RefreshMembers knows the count.
  Part("club_team_title/text").Write(L::T("Участники"));
  ClearMembers();
  ++visits;
  if (on) RefreshMembersAndClub().Forget();
}

void UIClubsHub::MembersTab::ClearMembers() {
  for (const auto& row : std::exchange(members, {}))
    if (row) row->Destroy();
}

Task<bool> UIClubsHub::MembersTab::RefreshMembersAndClub() {
  const Ref self(&ui);
  const int visit = visits;
  UIClubsHelper::CloseMsgError(ui.connection_indicator());
  // Tells whether the check succeeded, not whether there is a club: the player may turn out to
  // have none, which is handled apart below.
  const bool is_known = co_await ui.CheckMyClub();
  if (!self || visit != visits) co_return false;
  if (!is_known) {
    UIClubsHelper::ShowMsgError(*ui.connection_indicator());
    co_return false;
  }
  if (!ui.my_club) {  // expelled while nobody listened to the chat
    ui.RefreshMembershipStatus().Forget();
    co_return false;
  }
  co_return co_await RefreshMembers();
}

Task<bool> UIClubsHub::MembersTab::RefreshMembers() {
  const Ref self(&ui);
  const int visit = visits;
  UIClubsHelper::CloseMsgError(ui.connection_indicator());
  RPC_CLUB_GET_MEMBERS call;
  call.req.club_id = ui.my_club ? ui.my_club->id : 0;
  const bool are_there = co_await ui.clubs_api->Call(call);
  if (!self || visit != visits) co_return false;
  // Cleared after the wait, right before drawing, so two refreshes in one visit don't leave double
  // rows. If the call failed, the old rows give way to the error message.
  ClearMembers();
  if (!are_there) {
    UIClubsHelper::ShowMsgError(*ui.connection_indicator());
    co_return false;
  }
  UIClubsHelper::CloseMsgError(ui.connection_indicator());
  std::vector<ClubMember>& list = call.rsp.members;
  Part("club_team_title/text")
      .Write(L::T("Участники") + " " + std::to_string(list.size()) + "/" + std::to_string(ui.conf().max_members));

  std::vector<std::uint32_t> ids;
  for (const ClubMember& member : list) ids.push_back(member.player_id);
  // Asks for all the network ids in one batch before the rows and their pictures are drawn one by
  // one.
  G::self->facebook_ids->RequestBatch(std::move(ids));
  // Level decides and weekly help breaks ties, both from high to low: level 50 with help 3, then
  // level 50 with help 1, then level 49 with help 9.
  std::ranges::stable_sort(list, std::greater{},
                           [](const ClubMember& member) { return std::tuple(member.level, member.week_help); });
  for (std::size_t place = 0; place < list.size(); ++place) AddClubMember(place, list[place]);
  co_return true;
}

void UIClubsHub::MembersTab::AddClubMember(std::size_t place, const ClubMember& member) {
  const bool is_me = member.player_id == ui.me.player_id, is_leader = member.player_id == ui.owner_id();
  const Place row = CloneTpl(is_me ? *me_tpl : *plr_tpl);
  // Only the owner can press a row, and not their own, so the owner can't pick themselves to
  // expel.
  if (!is_me && ui.is_owner()) row.OnPress([this, shown = row, member] { ShowExpelPopup(*shown, member); });
  row.Show();
  UIClubsHelper::FillMember(row, member, is_leader, ui.me.player_id);
  UIClubsHelper::FillPlace(row, "plate", place);
  MemberPictures::Of(ui).DrawMember(member, row["plate/avatar_container"], is_leader);
  members.emplace_back(row);
}

// Expelling

void UIClubsHub::MembersTab::ShowExpelPopup(SceneObject& row, const ClubMember& member) {
  const auto ask = [this, member] {
    // The dialog can still be answered after the hub has closed. The id is copied, as the row may
    // be gone by then.
    const auto expel = [this, self = Ref(&ui), id = member.player_id] {
      if (self) ExpelMember(id).Forget();
    };
    UIYesNoDialog::Show(L::T("Исключение участника"),
                        L::T("Вы уверены, что желаете исключить участника <color=#628104>\"{0}\"</color>?",
                             {UIClubsHelper::MemberName(&member)}),
                        L::T("Да"), L::T("Нет"), expel, nullptr);
  };
  ui.ShowHideContextPopup(row, L::T("Исключить участника из клуба"), L::T("Исключить"), ask);
}

Task<void> UIClubsHub::MembersTab::ExpelMember(std::uint32_t player_id) {
  const Ref self(&ui);
  RPC_CLUB_EXPEL call;
  call.req.user_id = player_id;
  if (!co_await ui.clubs_api->Call(call)) co_return UIClubsHelper::ShowUIError(self);
  // The list is fetched again instead of removing one row, which also brings the count and the
  // places up to date.
  if (self) RefreshMembers().Forget();
}

Task<void> UIClubsHub::MembersTab::OnAbout() {
  const Ref self(&ui);
  // The refresh comes first so that the window can open on fresh data. Its result isn't used: only
  // a closed hub keeps the window from opening.
  co_await RefreshMembersAndClub();
  if (self) UIClubAboutMine::Open(ui);
}

}  // namespace game

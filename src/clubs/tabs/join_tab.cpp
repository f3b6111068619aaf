/*
 * Offers clubs that the server finds for the player's level and language, and opens a club's
 * details on a press. Each Activate clears the rows and starts a new listing number; ListClubs
 * draws only if its number is still current when the answer comes.
 */
#include "clubs/tabs/join_tab.h"

#include <algorithm>
#include <utility>

#include "clubs/clubs_hub.h"
#include "clubs/windows/club_entry.h"
#include "clubs/windows/ui_clubs_helper.h"
#include "common/l.h"
#include "progression/inventory/limits.h"
#include "records/net/club_calls.h"

namespace game {

UIClubsHub::JoinTab::JoinTab(UIClubsHub& ui)
    : Tab(ui), club_info_tpl(Part("clubs_list_scroll_view/viewport/bubbles/bubble")) {
  Part("btn_club_search").OnPress([&ui] { ui.ShowUIClubsSearch(); });
  Caption("btn_club_search", L::T("Поиск клуба"));
  club_info_tpl->SetActive(false);
}

std::string UIClubsHub::JoinTab::GetName() const {
  return L::T("Вступить");
}

void UIClubsHub::JoinTab::Activate(bool on) {
  ShowParts({"scrolling_plate", "scrolling_plate_curtain", "btn_club_search", "clubs_list_scroll_view"}, on);
  ClearClubs();
  // Closing counts too, so an answer that arrives after the tab was left is dropped.
  ++listings;
  if (!on) return;
  ListClubs().Forget();
  const bool waits_for_answer = ui.limits().HasAnyRelated(EnumLimit::club_priv_club_join_request);
  // A request to a private club may be answered while the tab is open, so membership is followed
  // as long as one is pending.
  if (waits_for_answer) ui.FollowMembership().Forget();
}

void UIClubsHub::JoinTab::ClearClubs() {
  for (const auto& club : std::exchange(clubs, {}))
    if (club) club->Owner().Destroy();
}

Task<void> UIClubsHub::JoinTab::ListClubs() {
  const Ref self(&ui);
  const int listing = listings;
  UIClubsHelper::CloseMsgError(ui.connection_indicator());
  RPC_CLUB_LIST call;
  call.req.min_level = ui.me.level;
  call.req.lang = L::language();
  const bool is_there = co_await ui.clubs_api->Call(call);
  if (!self || listing != listings) co_return;
  if (!is_there) co_return UIClubsHelper::ShowMsgError(*ui.connection_indicator());
  // An empty answer is not an error, so it gets a message of its own.
  if (call.rsp.clubs.empty())
    co_return UIClubsHelper::ShowIndicator(*ui.connection_indicator(),
                                           L::T("К сожалению, сейчас нет подходящих клубов."));
  UIClubsHelper::CloseMsgError(ui.connection_indicator());
  // Clubs that are considering the player's request come first.
  std::ranges::stable_sort(call.rsp.clubs, std::greater{}, [this](const ClubInfo& club) {
    // Higher values go first, and the stable sort leaves clubs with equal values in the server's
    // order.
    return ui.limits().TryGetValue({EnumLimit::club_priv_club_join_request, club.id});
  });
  for (const ClubInfo& club : call.rsp.clubs) AddClubEntry(club);
}

void UIClubsHub::JoinTab::AddClubEntry(const ClubInfo& club) {
  if (ui.my_club && ui.my_club->id == club.id) return;
  // The press handler keeps only the id, because the club itself goes away with the response.
  clubs.emplace_back(&ClubEntry::Add(*club_info_tpl, club, [this, id = club.id] { ui.OpenInfo(id); }));
}

}  // namespace game

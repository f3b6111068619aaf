/*
 * Shows ratings of clubs or players, for the world or the player's country, from one server answer
 * that holds four lists. Activate begins a visit: it drops old data, resets the mode and region
 * and starts GetRatings, which stores the answer and calls RenderRatings. Player rows also need
 * pictures, so that list is filled in a second pass. Switching the mode or region redraws from the
 * stored answer without a new request. The visits counter ties asynchronous work to the visit that
 * began it.
 */
#include "clubs/tabs/ratings_tab.h"

#include <utility>

#include "account/social/social_player_manager.h"
#include "analytics/stats_util.h"
#include "clubs/clubs_helper.h"
#include "clubs/clubs_hub.h"
#include "clubs/windows/member_pictures.h"
#include "clubs/windows/ui_clubs_helper.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "engine/canvas/label.h"
#include "engine/canvas/scroll_view.h"
#include "records/clubs/settings.h"
#include "records/net/club_calls.h"
#include "ui/place.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

const std::string PANEL = "club_rating/";
const std::string CLUBS = "club_rating/clubs_list_rating_scroll_view";
const std::string PLAYERS = "club_rating/club_team_rating_scroll_view";
const std::string ROWS = "/viewport/bubbles/";

std::vector<std::uint32_t> IdsOf(const std::vector<ClubRatingMember>& members) {
  std::vector<std::uint32_t> ids;
  for (const ClubRatingMember& member : members) ids.push_back(member.player_id);
  return ids;
}

// The servers may leave out some players, or all: their rows have no picture.
std::vector<SocialPlayer> FindAll(const std::vector<ClubRatingMember>& members,
                                  const std::vector<SocialPlayer>& known) {
  // The result has one entry for each member, in the same order. RenderMemberEntries relies on
  // this: it compares the two sizes and then takes players[place] for entries[place].
  std::vector<SocialPlayer> players;
  for (const ClubRatingMember& member : members)
    players.push_back(ClubsHelper::FindSocialPlayer({{}, member.player_id, member}, known));
  return players;
}

void FillCounter(Place counter, std::string title, std::uint32_t number) {
  counter.Show();
  counter["title_text"].Write(std::move(title));
  counter["plate/text"].Write(UIExtensions::FmtCoins(number));
}

}  // namespace

UIClubsHub::RatingsTab::RatingsTab(UIClubsHub& ui) : Tab(ui) {
  // The row templates lie among the children of the list, so they are hidden here and AddRow
  // activates its copies.
  for (const std::string& list : {CLUBS, PLAYERS}) SetActiveAllChildren(Part(list + "/viewport/bubbles"), false);
  SetupToggle("top_mark_left", L::T("Клубы"), Mode::Clubs);
  SetupToggle("top_mark_right", L::T("Игроки"), Mode::Members);
  SetupRegion("world", L::T("Мир"), Region::Global);
  SetupRegion("country", GetRegionName(), Region::Country);
}

std::string UIClubsHub::RatingsTab::GetName() const {
  return L::T("Рейтинг");
}

std::string UIClubsHub::RatingsTab::GetRegionName() {
  return ClubsHelper::GetCountryNameByCode(StatsUtil::GetCountryCode());
}

void UIClubsHub::RatingsTab::SetupToggle(const char* path, std::string caption, Mode its_mode) {
  const Place tab = Part(PANEL + "top_marks_tgl/" + path);
  tab["text"].Write(std::move(caption));
  auto& toggle = tab.As<Toggle>();
  // The initial state matches the mode that Activate starts with. It is set before the handler is
  // added and without a notification, so SetMode doesn't run from the constructor.
  toggle.SetSilently(its_mode == Mode::Clubs);
  toggle.on_changed.Add([this, its_mode](bool on) {
    // A toggle that goes off reports a change too; reacting to it would bring back the mode that
    // is being left.
    if (on) SetMode(its_mode);
  });
}

void UIClubsHub::RatingsTab::SetupRegion(const char* button, std::string caption, Region its_region) {
  for (const char* look : {"_btn", "_lock_btn"}) Part(PANEL + button + look)["image/text"].Write(caption);
  // The handler goes to the plain button and not to its lock twin, which UpdateRegionButtons shows
  // for the region already chosen.
  Part(PANEL + button + "_btn").OnPress([this, its_region] { SetRegion(its_region); });
}

void UIClubsHub::RatingsTab::Activate(bool on) {
  // Counts openings and closings alike. If the tab is opened (1), closed (2) and opened again (3),
  // an answer to the first request finds 1 != 3 and is dropped.
  ++visits;
  // This has to precede SetMode and SetRegion below: without a response RenderRatings returns at
  // once, so they can't draw the previous visit's rows.
  last_response.reset();
  cached_soc_players_global.clear();
  cached_soc_players_region.clear();
  ClearRatings();
  if (on) {
    // The tabs show what the list does.
    Part(PANEL + "top_marks_tgl/top_mark_left").As<Toggle>().Set(true);
    // Called directly as well, so the mode doesn't hang on the toggle reporting a change. If it
    // did report one, this call finds the mode unchanged and returns.
    SetMode(Mode::Clubs);
    SetRegion(Region::Global);
  }
  ShowParts({"club_rating", "btn_club_search", "scrolling_plate_curtain"}, on);
  Part(CLUBS).Show(on);
  Part(PLAYERS).Hide();
  ui.ShowTabHeader("rating_icon", L::T("Рейтинг"), on);
  if (on) GetRatings().Forget();
}

void UIClubsHub::RatingsTab::SetMode(Mode new_mode) {
  if (std::exchange(mode, new_mode) == new_mode) return;
  ShowParts({"btn_club_search", "scrolling_plate_curtain"}, mode == Mode::Clubs);
  RenderRatings();
}

void UIClubsHub::RatingsTab::SetRegion(Region new_region) {
  if (std::exchange(region, new_region) == new_region) return;
  UpdateRegionButtons();
  RenderRatings();
}

void UIClubsHub::RatingsTab::UpdateRegionButtons() {
  const bool is_global = region == Region::Global;
  Part(PANEL + "world_btn").Show(!is_global);
  Part(PANEL + "world_lock_btn").Show(is_global);
  Part(PANEL + "country_btn").Show(is_global);
  Part(PANEL + "country_lock_btn").Show(!is_global);
}

Task<bool> UIClubsHub::RatingsTab::GetRatings() {
  const Ref self(&ui);
  const int visit = visits;
  UIClubsHelper::CloseMsgError(ui.connection_indicator());
  RPC_CLUB_GET_RATINGS call;
  call.req.country = StatsUtil::GetCountryCode();
  const bool are_there = co_await ui.clubs_api->Call(call);
  // The window is tested first, because visits belongs to a tab that may be gone along with it.
  if (!self || visit != visits) co_return false;
  if (!are_there) {
    UIClubsHelper::ShowMsgError(*ui.connection_indicator());
    co_return false;
  }
  UIClubsHelper::CloseMsgError(ui.connection_indicator());
  // A copy, as the ids and members in call.rsp are still needed after the next waits, when a new
  // visit may have reset last_response.
  last_response = call.rsp;
  RenderRatings();  // the clubs, which need no pictures
  const auto global = co_await SocialPlayerManager::GetSocialPlayers(IdsOf(call.rsp.members_global));
  const auto regional = co_await SocialPlayerManager::GetSocialPlayers(IdsOf(call.rsp.members_region));
  if (!self || visit != visits) co_return false;
  cached_soc_players_global = FindAll(call.rsp.members_global, global);
  cached_soc_players_region = FindAll(call.rsp.members_region, regional);
  // The club list was drawn above; drawing it again would throw away the player's scroll position.
  if (mode == Mode::Members) RenderRatings();
  co_return true;
}

// Rows

void UIClubsHub::RatingsTab::ClearRatings() {
  for (const auto& row : std::exchange(rows, {}))
    if (row) row->Destroy();
}

SceneObject& UIClubsHub::RatingsTab::AddRow(const std::string& tpl) {
  SceneObject& row = *rows.emplace_back(&CloneTpl(Part(tpl)));
  row.SetActive(true);
  return row;
}

void UIClubsHub::RatingsTab::RenderRatings() {
  if (!last_response) return;
  ClearRatings();
  const bool is_global = region == Region::Global, are_clubs = mode == Mode::Clubs;
  Part(CLUBS).Show(are_clubs);
  Part(PLAYERS).Show(!are_clubs);
  if (are_clubs)
    RenderClubsEntries(is_global ? last_response->clubs_global : last_response->clubs_region);
  else if (is_global)
    RenderMemberEntries(last_response->members_global, cached_soc_players_global);
  else
    RenderMemberEntries(last_response->members_region, cached_soc_players_region);
  AsComponent<ScrollView>(Part(are_clubs ? CLUBS : PLAYERS)).SetVerticalPosition(1);
}

void UIClubsHub::RatingsTab::RenderClubsEntries(const std::vector<ClubRatingEntry>& entries) {
  for (std::size_t place = 0; place < entries.size(); ++place) {
    const ClubRatingEntry& entry = entries[place];
    const bool is_mine = ui.my_club && ui.my_club->id == entry.club_id;
    const Place row = AddRow(CLUBS + ROWS + (is_mine ? "bubble_01" : "bubble"));
    // The id is captured by value: entry refers into last_response, which Activate resets.
    row.OnPress([this, id = entry.club_id] { ui.OpenInfo(id); });
    UIClubsHelper::FillPlace(row, "image", place);
    UIClubsHelper::FillMembers(row["image/counter_container_02"], ui.conf(), entry.members);
    FillCounter(row["image/counter_container_03"], L::T("счет"), entry.score);
    UIClubsHelper::FillFlag(row["image/flag_container/placeholder_148x187"], ui.conf(), entry.flag);
    row["image/club_name"].Write(Label::Literal(entry.name));
  }
}

// The rows are drawn only when the pictures of all players are there.
void UIClubsHub::RatingsTab::RenderMemberEntries(const std::vector<ClubRatingMember>& entries, const Players& players) {
  // While the pictures are loading the cache is empty: 50 entries against 0 players draw nothing,
  // and GetRatings redraws once the cache is filled. An empty rating gives 0 against 0 and simply
  // no rows.
  if (players.size() != entries.size()) return;
  for (std::size_t place = 0; place < entries.size(); ++place) {
    const ClubRatingMember& entry = entries[place];
    const bool is_me = entry.player_id == ui.me.player_id;
    const Place row = AddRow(PLAYERS + ROWS + (is_me ? "bubble_02" : "bubble_01"));
    UIClubsHelper::FillPlace(row, "plate", place);
    FillCounter(row["plate/counter_container_03"], L::T("уровень"), entry.level);
    FillCounter(row["plate/counter_container_04"], L::T("короны"), entry.cups);
    UIClubsHelper::FillPlayersClub(row, ui.conf(), entry);
    row["plate/user_name_container/user_name"].Write(UIClubsHelper::MemberName(entry.name));
    MemberPictures::Of(ui).DrawMember(players[place], row["plate/avatar_container"], entry.player_id == ui.owner_id());
  }
}

}  // namespace game

#include "competitions/tournaments/clubs/ui_tmnt_clubs.h"

#include <utility>

#include "common/l.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "engine/canvas/button.h"
#include "ui/ui_extensions.h"
#include "ui/windows/window_class.h"
#include "world/characters/avatars/avatars.h"

namespace game {
namespace {

constexpr const char *CLUBS = "club_rating/clubs_list_rating_scroll_view",
                     *TEAM = "club_rating/club_team_rating_scroll_view",
                     *CLUBS_TAB = "club_rating/top_marks_tgl/top_mark_left",
                     *TEAM_TAB = "club_rating/top_marks_tgl/top_mark_right";

}  // namespace

Place UITmntClubs::PanelPart(const char* path) {
  return Part("club_tournament_list_anchor/club_tournament_list_anim")[path];
}

void UITmntClubs::Start() {
  PanelPart("close_btn").OnPress([this] { CloseSelf(); });
  PanelPart("question_btn").OnPress([] { UI::OpenAsync(WindowClass::Named("UITmntClubsInfo")).Forget(); });
  PanelPart("title/text").Write(L::T("Первенство клубов"));
  TellWhyEmpty(PanelPart("greetings_panel/title_txt"), PanelPart("greetings_panel/msg_txt"));
  PanelPart("greetings_panel").Hide();
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
  SetupTab(CLUBS_TAB, L::T("Топ"), &UITmntClubs::ShowClubsTab);
  SetupTab(TEAM_TAB, L::T("Ваш клуб"), &UITmntClubs::ShowMembersTab);
  for (const char* list : {CLUBS, TEAM}) SetupList(PanelPart(list).As<ScrollView>());
  gifts = PanelPart("gift_message_bonus");
  gifts->SetActive(false);
  UITmntHelper::SetupTimer(PanelPart("time_counter/counter_txt"), *tournament);
  LoadRatings();
}

void UITmntClubs::SetupTab(const char* path, std::string name, void (UITmntClubs::*show)(bool)) {
  const Place tab = PanelPart(path);
  tab["text"].Write(std::move(name));
  tab.As<Toggle>().on_changed.Add([this, show](bool on) { (this->*show)(on); });
  tab.Hide();
}

void UITmntClubs::ShowRatings(const TmntRatingsClubs& ratings) {
  last_ratings = ratings;
  if (ratings.clubs.empty()) return PanelPart("greetings_panel").Show();
  for (const char* tab : {CLUBS_TAB, TEAM_TAB}) PanelPart(tab).Show();
  PanelPart(CLUBS_TAB).As<Toggle>().Set(false);
  PanelPart(CLUBS_TAB).As<Toggle>().Set(true);
  PanelPart(TEAM_TAB).As<Toggle>().Set(false);
}

void UITmntClubs::ShowClubsTab(bool on) {
  auto& list = PanelPart(CLUBS).As<ScrollView>();
  list.Owner().SetActive(on);
  if (!on || std::exchange(has_clubs, true)) return;
  ShowChange(list, ShowClubs(list, last_ratings.clubs), EnumLimit::tmnt_last_seen_place_top_clubs);
}

void UITmntClubs::ShowMembersTab(bool on) {
  auto& list = PanelPart(TEAM).As<ScrollView>();
  list.Owner().SetActive(on);
  if (!on || std::exchange(has_members, true)) return;
  ShowChange(list, ShowMembers(list, last_ratings.team), EnumLimit::tmnt_last_seen_place_top_me);
}

}  // namespace game

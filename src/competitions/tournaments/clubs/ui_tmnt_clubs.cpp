#include "competitions/tournaments/clubs/ui_tmnt_clubs.h"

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

SceneObject& UITmntClubs::Part(const char* path) {
  return game::GetChild(GetChild("club_tournament_list_anchor/club_tournament_list_anim"), path);
}

void UITmntClubs::Start() {
  MakeButton(Part("close_btn"), [this] { CloseSelf(); });
  MakeButton(Part("question_btn"), [] { UI::OpenAsync(WindowClass::Named("UITmntClubsInfo")).Forget(); });
  UIExtensions::SetText(&Part("title/text"), L::T("Первенство клубов"));
  UIExtensions::SetText(&Part("greetings_panel/title_txt"), L::T("Приветствуем вас на конкурсе!"));
  UIExtensions::SetText(&Part("greetings_panel/msg_txt"),
                        L::T("Список участников всё еще формируется. Это займет всего пару минут"));
  Part("greetings_panel").SetActive(false);
  UIExtensions::SetAvatar(GetChild("texture_render/pivot"), GetAvatarSpec());
  SetupTab(CLUBS_TAB, L::T("Топ"), &UITmntClubs::ShowClubsTab);
  SetupTab(TEAM_TAB, L::T("Ваш клуб"), &UITmntClubs::ShowMembersTab);
  for (const char* list : {CLUBS, TEAM}) SetupList(AsComponent<ScrollView>(Part(list)));
  gifts = &Part("gift_message_bonus");
  gifts->SetActive(false);
  UITmntHelper::SetupTimer(Part("time_counter/counter_txt"), *tournament);
  LoadRatings();
}

void UITmntClubs::SetupTab(const char* path, std::string name, void (UITmntClubs::*show)(bool)) {
  SceneObject& tab = Part(path);
  UIExtensions::ChildText(tab, "text", std::move(name));
  AsComponent<Toggle>(tab).on_changed.Add([this, show](bool on) { (this->*show)(on); });
  tab.SetActive(false);
}

void UITmntClubs::ShowRatings(const TmntRatingsClubs& ratings) {
  last_ratings = ratings;
  if (ratings.clubs.empty()) return Part("greetings_panel").SetActive(true);
  for (const char* tab : {CLUBS_TAB, TEAM_TAB}) Part(tab).SetActive(true);
  AsComponent<Toggle>(Part(CLUBS_TAB)).Set(false);
  AsComponent<Toggle>(Part(CLUBS_TAB)).Set(true);
  AsComponent<Toggle>(Part(TEAM_TAB)).Set(false);
}

void UITmntClubs::ShowClubsTab(bool on) {
  auto& list = AsComponent<ScrollView>(Part(CLUBS));
  if (!on) return list.Owner().SetActive(false);
  ShowChange(list, ShowClubs(list, last_ratings.clubs), EnumLimit::tmnt_last_seen_place_top_clubs);
}

void UITmntClubs::ShowMembersTab(bool on) {
  auto& list = AsComponent<ScrollView>(Part(TEAM));
  if (!on) return list.Owner().SetActive(false);
  ShowChange(list, ShowMembers(list, last_ratings.team), EnumLimit::tmnt_last_seen_place_top_me);
}

}  // namespace game

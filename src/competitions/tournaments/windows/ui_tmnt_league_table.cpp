#include "competitions/tournaments/windows/ui_tmnt_league_table.h"

#include "common/g.h"
#include "common/l.h"
#include "competitions/shared/place_change.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "competitions/tournaments/windows/ui_tmnt_individual_windows.h"
#include "ui/ui_extensions.h"
#include "world/characters/avatars/avatars.h"

namespace game {
namespace {

constexpr const char* LIST = "list_scroll_view";
// Each part has a place for its rows, with a template for the player's and one for the others'.
constexpr const char *GREEN_ROWS = "green_list/green_plate/bubbles", *CENTRAL_ROWS = "central_list",
                     *RED_ROWS = "red_list/red_plate/bubbles";

}  // namespace

UITmntLeagueTable::Mode UITmntLeagueTable::FindMode() const {
  if (G::self->tmnt_hub->FindRatingPlaceIdx(*tournament) == -1) return Mode::BEING_INITED;
  const bool is_counted = tournament->SecondsLeft(G::time_stamp()) == 0 && !TmntExtensions::IsFinished(*tournament);
  return is_counted ? Mode::BEING_FINALIZED : Mode::SHOW_RATINGS;
}

void UITmntLeagueTable::SetupLeague(const std::string& panel_path, const std::string& title) {
  panel = &GetChild(panel_path);
  mode = FindMode();
  UIExtensions::ChildText(*panel, "title/title_txt", title);
  SetupGreetings();
  SetupZones();
  UITmntHelper::SetupTimer(game::GetChild(*panel, "time_counter/counter_txt"), *tournament);
  GetChild("gift_message_bonus").SetActive(false);
  game::GetChild(*panel, "assembly_sign/ribbon").SetActive(false);
  game::GetChild(*panel, "assembly_sign/assembly_icons_btn").SetActive(false);
  UIExtensions::SetAvatar(GetChild("texture_render/pivot"), GetAvatarSpec());
  if (mode == Mode::SHOW_RATINGS) LoadRatings();
}

void UITmntLeagueTable::SetupGreetings() {
  const bool is_over = mode == Mode::BEING_FINALIZED;
  SceneObject& greetings = game::GetChild(*panel, "greetings_panel");
  UIExtensions::ChildText(greetings, "title_txt",
                          is_over ? L::T("Конкурс завершен") : L::T("Приветствуем вас на конкурсе!"));
  UIExtensions::ChildText(greetings, "msg_txt",
                          is_over ? L::T("Идет подсчет очков. Запаситесь чуточкой терпения и ожидайте")
                                  : L::T("Список участников всё еще формируется. Это займет всего пару минут"));
  greetings.SetActive(mode != Mode::SHOW_RATINGS);
  game::GetChild(*panel, LIST).SetActive(mode == Mode::SHOW_RATINGS);
}

SceneObject& UITmntLeagueTable::Zones() {
  return game::GetChild(*panel, "list_scroll_view/viewport/content");
}

void UITmntLeagueTable::SetupZones() {
  UIExtensions::ChildText(Zones(), "green_list/green_plate_mark/text", L::T("Повышение ранга"));
  UIExtensions::ChildText(Zones(), "red_list/red_plate_mark/text", L::T("Понижение ранга"));
  SetActiveAllChildren(Zones(), false);
  for (const char* rows : {GREEN_ROWS, CENTRAL_ROWS, RED_ROWS})
    for (const char* tpl : {"bubble_01", "bubble_02"})
      game::GetChild(game::GetChild(Zones(), rows), tpl).SetActive(false);
}

void UITmntLeagueTable::ShowLeague(const TmntRatingsIndividual& ratings) {
  UpdateLeague(ratings.league_id);
  RenderItems(ratings.items);
}

void UITmntLeagueTable::UpdateLeague(EnumTmntIndividualLeague league) {
  game::GetChild(*panel, "assembly_sign/ribbon").SetActive(true);
  SceneObject& button = game::GetChild(*panel, "assembly_sign/assembly_icons_btn");
  button.SetActive(true);
  UIExtensions::SelectBoxSprite(game::GetChild(button, "image"), int(league));
  MakeButton(button, [league] { UITmntIndividualLeagues::Open(league); });
}

SceneObject& UITmntLeagueTable::TemplateFor(const TmntRatingsCommonItem& item) {
  const bool moves_up = item.promotion == EnumTmntPromotion::Up, moves_down = item.promotion == EnumTmntPromotion::Down;
  const std::string rows = moves_up ? GREEN_ROWS : moves_down ? RED_ROWS : CENTRAL_ROWS;
  game::GetChild(Zones(), rows.substr(0, rows.find('/'))).SetActive(true);
  return game::GetChild(Zones(), rows + (IsMe(item.player_id) ? "/bubble_01" : "/bubble_02"));
}

void UITmntLeagueTable::RenderItems(const std::vector<TmntRatingsCommonItem>& items) {
  const TmntInfo& info = tournament->Info();
  std::vector<SceneObject*> rows;
  std::int32_t mine = -1;
  for (const TmntRatingsCommonItem& item : items) {
    const auto place = std::int32_t(rows.size());
    if (IsMe(item.player_id)) mine = place;
    SceneObject& row = *rows.emplace_back(&AddRow(TemplateFor(item)));
    FillPlayerRow(row, place, item);
    FillGift(game::GetChild(row, "plate/gift_icon"), place, item.reward);
    UITmntHelper::SetupConditionalReward(info.type, row, std::uint32_t(place) + 1);
  }
  // An empty part for those who move up shows that one can.
  if (SceneObject& green = game::GetChild(Zones(), "green_list"); !green.IsActiveSelf()) {
    SetActiveAllChildren(green, false);
    green.SetActive(true);
  }
  if (mine == -1) return;
  PlaceChange(*this, game::GetChild<ScrollView>(*panel, LIST), {EnumLimit::tmnt_last_seen_place_top_me, info.id})
      .Show(rows, mine);
}

}  // namespace game

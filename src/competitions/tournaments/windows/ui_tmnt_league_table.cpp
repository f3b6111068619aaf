/*
 * Fills a league window in two steps. SetupLeague stores the panel, settles the mode and prepares
 * all the fixed parts, and loads the ratings only in SHOW_RATINGS. ShowLeague then sets the
 * league's sign and lets RenderItems add a row for each item, in the part its promotion selects,
 * and play the player's change of place. The panel must be stored before anything else, since the
 * other methods look their parts up in it.
 */
#include "competitions/tournaments/windows/ui_tmnt_league_table.h"

#include "common/g.h"
#include "common/l.h"
#include "competitions/shared/place_change.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "competitions/tournaments/windows/ui_tmnt_individual_windows.h"
#include "progression/inventory/available_items.h"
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
  // Checked first, so that once the scores are being counted even a player without a rating place
  // is told so. Otherwise an index of -1 means there is no table to show yet.
  if (TmntExtensions::IsBeingCounted(*tournament)) return Mode::BEING_FINALIZED;
  return G::self->tmnt_hub->FindRatingPlaceIdx(*tournament) == -1 ? Mode::BEING_INITED : Mode::SHOW_RATINGS;
}

void UITmntLeagueTable::SetupLeague(const std::string& panel_path, const std::string& title) {
  panel = Part(panel_path);
  mode = FindMode();
  panel["title/title_txt"].Write(title);
  SetupGreetings();
  SetupZones();
  UITmntHelper::SetupTimer(panel["time_counter/counter_txt"], *tournament);
  Part("gift_message_bonus").Hide();
  // The league is known only from the ratings, so the sign stays hidden until UpdateLeague shows
  // it.
  panel["assembly_sign/ribbon"].Hide();
  panel["assembly_sign/assembly_icons_btn"].Hide();
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
  if (mode == Mode::SHOW_RATINGS) LoadRatings();
}

void UITmntLeagueTable::SetupGreetings() {
  const Place greetings = panel["greetings_panel"];
  TellWhyEmpty(greetings["title_txt"], greetings["msg_txt"]);
  greetings.Show(mode != Mode::SHOW_RATINGS);
  panel[LIST].Show(mode == Mode::SHOW_RATINGS);
}

Place UITmntLeagueTable::Zones() {
  return panel["list_scroll_view/viewport/content"];
}

void UITmntLeagueTable::SetupZones() {
  Zones()["green_list/green_plate_mark/text"].Write(L::T("Повышение ранга"));
  Zones()["red_list/red_plate_mark/text"].Write(L::T("Понижение ранга"));
  // Each part starts hidden and TemplateFor shows it when an item falls into it, so a part without
  // players takes no room. The green one is the exception, which RenderItems handles.
  SetActiveAllChildren(Zones(), false);
  for (const char* rows : {GREEN_ROWS, CENTRAL_ROWS, RED_ROWS})
    for (const char* tpl : {"bubble_01", "bubble_02"}) Zones()[rows][tpl].Hide();
}

void UITmntLeagueTable::ShowLeague(const TmntRatingsIndividual& ratings) {
  UpdateLeague(ratings.league_id);
  RenderItems(ratings.items);
}

void UITmntLeagueTable::UpdateLeague(EnumTmntIndividualLeague league) {
  panel["assembly_sign/ribbon"].Show();
  const Place button = panel["assembly_sign/assembly_icons_btn"];
  button.Show();
  UIExtensions::SelectBoxSprite(button["image"], int(league));
  button.OnPress([league] { UITmntIndividualLeagues::Open(league); });
}

SceneObject& UITmntLeagueTable::TemplateFor(const TmntRatingsCommonItem& item) {
  const bool moves_up = item.promotion == EnumTmntPromotion::Up, moves_down = item.promotion == EnumTmntPromotion::Down;
  const std::string rows = moves_up ? GREEN_ROWS : moves_down ? RED_ROWS : CENTRAL_ROWS;
  // The text before the first slash names the whole part: green_list/green_plate/bubbles gives
  // green_list. In central_list there is no slash, find returns npos, and substr keeps the full
  // string.
  Zones()[rows.substr(0, rows.find('/'))].Show();
  return Zones()[rows + (IsMe(item.player_id) ? "/bubble_01" : "/bubble_02")];
}

void UITmntLeagueTable::RenderItems(const std::vector<TmntRatingsCommonItem>& items) {
  const TmntInfo& info = tournament->Info();
  std::vector<SceneObject*> rows;
  std::int32_t mine = -1;
  for (const TmntRatingsCommonItem& item : items) {
    // Taken before the row is added, so it counts from 0 and runs on through all three parts in
    // the order of the items. The conditional reward counts from 1 and gets one more.
    const auto place = std::int32_t(rows.size());
    if (IsMe(item.player_id)) mine = place;
    const Place row = *rows.emplace_back(&AddRow(TemplateFor(item)));
    FillPlayerRow(row, place, item);
    FillGift(row["plate/gift_icon"], place, SeparateAvailableItems(item.reward));
    UITmntHelper::SetupConditionalReward(info.type, row, std::uint32_t(place) + 1);
  }
  // The part for players who move up shows even when it is empty, so that the player sees that one can.
  if (const Place green = Zones()["green_list"]; !green->IsActiveSelf()) {
    // Getting here means that no item moved up, since TemplateFor would have shown the part. Its
    // children are hidden first, so that the part shows without them.
    SetActiveAllChildren(green, false);
    green.Show();
  }
  // A player who isn't among the items has no move to play, though the table itself is already
  // filled.
  if (mine == -1) return;
  PlaceChange(*this, panel[LIST].As<ScrollView>(), {EnumLimit::tmnt_last_seen_place_top_me, info.id}).Show(rows, mine);
}

}  // namespace game

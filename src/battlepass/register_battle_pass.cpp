// Each season has a set of windows, named after it. The sets are made of the same few windows: a season is a row here
// and a theme in the layouts.
#include "battlepass/register_battle_pass.h"

#include <string>

#include "battlepass/battle_pass_migration.h"
#include "battlepass/decor/battle_pass_replacement_monitor.h"
#include "battlepass/decor/decor_placeholder_battle_pass.h"
#include "battlepass/decor/interactive_decor.h"
#include "battlepass/season_events.h"
#include "battlepass/tickets/medal_offers.h"
#include "battlepass/tickets/special_offer_golden_ticket.h"
#include "battlepass/tickets/ui_billing_result_golden_ticket.h"
#include "battlepass/tickets/ui_golden_ticket.h"
#include "battlepass/tickets/ui_golden_ticket_advertise.h"
#include "battlepass/tickets/ui_golden_ticket_skip_time.h"
#include "battlepass/tickets/ui_x_multiply_announce.h"
#include "battlepass/windows/ui_battle_pass_all_rewards.h"
#include "battlepass/windows/ui_battle_pass_booster_box.h"
#include "battlepass/windows/ui_battle_pass_guides.h"
#include "battlepass/windows/ui_battle_pass_main_base_with_behaviour.h"
#include "battlepass/windows/ui_battle_pass_notices.h"
#include "battlepass/windows/ui_battle_pass_reward.h"
#include "battlepass/windows/ui_battle_pass_with_timer.h"
#include "battlepass/windows/ui_cutscene_preview_battle_pass.h"
#include "engine/scene/component_class.h"
#include "shop/offers/kinds/regular_kinds.h"
#include "ui/windows/window_class.h"

namespace game {
namespace {

using TicketRow = UIBattlePassGoldenTicketBase::Row;

// The rows of SEASONS name their fields, so the order of declaration here is the order in which a
// row must list them. A field that a row leaves out takes the default given here, so a new field
// with a neutral default needs no change in the existing rows.
struct Season {
  const char* infix;                   // of its windows' names
  // The default copies infix, which therefore has to be declared first. Circus21 gets the main
  // window UIBattlePassCircus21 this way, while Sports21 overrides it and gets
  // UIBattlePassSports2021, though its other windows keep the shorter Sports21.
  const char* main_infix = infix;      // of its main window's
  const char* medals_guide = nullptr;  // how tasks bring medals; none: the guides don't speak of tasks
  bool has_tasks = false;              // a tab of them, in the main window
  // The text is the last part of the window's name, so Love22 with SKIP_TIME registers
  // UIBattlePassLove22GoldenTicketSkipTime.
  const char* skip = nullptr;          // the window that offers not to wait; none: it has none
  bool has_alt_advert = true;
  TicketRow ticket;         // of the window that sells its ticket
  const char* advert = "";  // the season's alias in the reports of those that advertise it; none: that of its record
};

// Both endings lead to the same class, UIGoldenTicketSkipTime, and only the registered name
// differs. The rows with QUESTS also set NO_WAIT_FOR_TASKS as the clock text of their ticket.
constexpr const char *SKIP_TIME = "GoldenTicketSkipTime", *QUESTS = "GoldenTicketQuests";
constexpr const char* NO_WAIT_FOR_TASKS = "Постоянные квесты без тайм-аута";

// The strings are parts of window names and aliases of reports, so changing one renames what other
// code looks up or what is counted. AddSeason reads the rows in this order.
const Season SEASONS[] = {
    {.infix = "Sports21",
     .main_infix = "Sports2021",
     .has_alt_advert = false,
     .ticket = {.alias = "battle_pass_sports21", .decor_name = "Лужайка", .report = {{"_golden_ticket_adv", "."}}},
     .advert = "battle_pass_sports21"},
    {.infix = "Circus21",
     .has_alt_advert = false,
     .ticket = {.alias = "battle_pass_circus21"},
     .advert = "bp_circus21"},
    {.infix = "Fireworks21",
     .ticket = {.alias = "battle_pass_fireworks21", .decor_name = "Пруд"},
     .advert = "bp_fireworks21"},
    {.infix = "Hunting21",
     .ticket = {.alias = "battle_pass_hunter21", .decor_name = "Лужайка"},
     .advert = "bp_hunter21"},
    {.infix = "Fair21", .ticket = {.alias = "battle_pass_fair21", .decor_name = "Декор"}, .advert = "bp_fair21"},
    {.infix = "Halloween21",
     .ticket = {.alias = "battle_pass_halloween21", .decor_name = "Декор"},
     .advert = "bp_halloween21"},
    {.infix = "Airo21", .ticket = {.alias = "battle_pass_airo21", .decor_name = "Декор"}, .advert = "bp_airo21"},
    {.infix = "Winter21",
     .medals_guide = "Проходите урони с первого раза - получайте ВДВОЕ больше очков сезона!",
     .has_tasks = true,
     .skip = QUESTS,
     .ticket = {.alias = "battle_pass_winter21",
                .title = "Зимний сезон",
                .decor_name = "Декор",
                .clock_text = NO_WAIT_FOR_TASKS},
     .advert = "bp_winter21"},
    {.infix = "Love22",
     .has_tasks = true,
     .skip = SKIP_TIME,
     .ticket = {.alias = "battle_pass_love22", .decor_name = "Декор"},
     .advert = "bp_love22"},
    {.infix = "Alpaca22",
     .medals_guide =
         "Проходите уровни с первой попытки - получайте <b_orange>двойной</b_orange> прогреесс по заданиям!",
     .has_tasks = true,
     .skip = QUESTS,
     .ticket = {.decor_name = "Декор", .clock_text = NO_WAIT_FOR_TASKS}},
    {.infix = "Easter22", .has_tasks = true, .skip = SKIP_TIME},
    {.infix = "Newbie22",
     .has_tasks = true,
     .skip = SKIP_TIME,
     .ticket = {.alias = "bp_newbie22", .decor_name = "Цирковая площадка", .last_prize = "Уникальный бустер"},
     .advert = "bp_newbie22"},
};

// Builds the name from infix, never from main_infix: the role Intro of Fair21 becomes
// UIBattlePassFair21Intro. The row may be left out, and then the window is registered by its name
// alone. No prefab is passed on from here.
template <class Window, class... Row>
void Add(const Season& season, const char* role, Row&&... row) {
  WindowClass::Register<Window>("UIBattlePass" + std::string(season.infix) + role, std::forward<Row>(row)...);
}

// Registers both guides for each season, with or without texts of its own. Where medals_guide is
// null the two rows stay as their types default them, which also holds for seasons with tasks such
// as Love22 and Easter22.
void AddGuides(const Season& season) {
  UIBattlePassGuideGeneral::Row general;
  UIBattlePassGuideEarnMedals::Row medals;
  if (season.medals_guide) {
    general.plates = {"Побеждайте на уровнях", "Выполняйте задания", "Набирайте очки сезона", "Получайте награды"};
    // The season's own sentence comes first, then three plates; the general guide above has four,
    // as it also names the rewards.
    medals = {season.medals_guide, {"Побеждайте на уровнях", "Выполняйте задания", "Получайте очки сезона"}, {}};
  }
  Add<UIBattlePassGuideGeneral>(season, "GuideGeneral", general);
  Add<UIBattlePassGuideEarnMedals>(season, "GuideEarnMedals", medals);
}

// Expands one row into its windows. Love22 gives eleven: the main one, intro, two endings, reward,
// two guides, the ticket, two advertisements and the offer not to wait. Sports21 gives nine, as it
// has neither the second advertisement nor that offer.
void AddSeason(const Season& season) {
  // A copy, so that the changes below reach only the advertising windows; the window that sells
  // the ticket is registered with season.ticket as it stands in the row.
  TicketRow advert = season.ticket;
  // The two are reported under different aliases: Circus21 sells as battle_pass_circus21 and
  // advertises as bp_circus21.
  advert.alias = season.advert;
  // Only Sports21 sets a report of its own, and it belongs to the selling window.
  advert.report.reset();
  // Seasons with tasks keep the title of their ticket row, as Winter21 does with its own.
  if (!season.has_tasks) advert.title = "Королевская карта";
  const std::string main = "UIBattlePass" + std::string(season.main_infix);
  // The class of the main window follows has_tasks, so turning the flag on in a row swaps the
  // window's class as well as adding the tab.
  if (season.has_tasks)
    WindowClass::Register<UIBattlePassMainBaseWithBehaviour>(main);
  else
    WindowClass::Register<UIBattlePassWithTimer>(main);
  Add<UIBattlePassIntro>(season, "Intro");
  Add<UIBattlePassEnding>(season, "Ending");
  Add<UIBattlePassEndingWithRewards>(season, "EndingWithRewards");
  Add<UIBattlePassReward>(season, "Reward");
  AddGuides(season);
  Add<UIGoldenTicket>(season, "GoldenTicket", season.ticket);
  Add<UIGoldenTicketAdvertise>(season, "GoldenTicketAdvertise", advert);
  if (season.has_alt_advert) Add<UIGoldenTicketAltAdvertise>(season, "GoldenTicketAltAdvertise", advert);
  // Only the alias of the selling window is handed over, not the title, decor name or clock text.
  // For Winter21 that is battle_pass_winter21, not the advertising alias.
  if (season.skip) Add<UIGoldenTicketSkipTime>(season, season.skip, TicketRow{.alias = season.ticket.alias});
}

// AddCommonWindows registers the windows that are not named after a season.
void AddCommonWindows() {
  WindowClass::Register<UIBattlePass>({.prefab = "ui/event/battle_pass/battle_pass_main_screen"});
  // The class is the same one that AddSeason registers for each season. The name tells them apart,
  // so one class may be registered many times as long as each name is its own.
  WindowClass::Register<UIBattlePassIntro>("UIBattlePassIntro",
                                           {.prefab = "ui/event/battle_pass/battle_pass_end_window"});
  // Borrows the end window of the Easter22 theme, so that prefab has to stay for as long as this
  // name is in use.
  WindowClass::Register<UIBattlePassIntro>("UIBattlePassWeekIntro", {.has_own_texts = true},
                                           {.prefab = "ui/event/battle_pass/bp12_easter22/bp12_easter22_end_window"});
  // UIBattlePassSports21End stands beside UIBattlePassSports21Ending, which AddSeason makes from
  // the role Ending. Both names lead to the same class.
  for (const char* name : {"UIBattlePassEnd", "UIBattlePassEnding", "UIBattlePassSports21End"})
    WindowClass::Register<UIBattlePassEnding>(name);
  // Uses the same prefab as UIBattlePassIntro above, so a change to that layout shows in both
  // windows.
  WindowClass::Register<UIBattlePassEndingWithRewards>("UIBattlePassEndingWithRewards", {.is_one_by_one = true},
                                                       {.prefab = "ui/event/battle_pass/battle_pass_end_window"});
  WindowClass::Register<UIBattlePassGuideGeneral>(
      "UIBattlePassGuideGeneral", {.prefab = "ui/event/battle_pass/battle_pass_guide_general", .type = UIType::DIALOG});
  WindowClass::Register<UIBattlePassGuideEarnMedals>(
      "UIBattlePassGuideEarnMedals", {.title = "Как получить очки"},
      {.prefab = "ui/event/battle_pass/battle_pass_guide_earn_medals", .type = UIType::DIALOG});

  WindowClass::Register<UIGoldenTicket>(
      "UIGoldenTicket",
      {.description = "С <b>Королевской картой</b> вы получите возможность заработать особые награды:"},
      {.prefab = "ui/event/battle_pass/battle_pass_golden_ticket_info"});
  // The prefab comes from a theme that has no row in SEASONS; the theme is needed here all the
  // same.
  WindowClass::Register<UIGoldenTicketAdvertise>(
      "UIBattlePassGoldenTicketAdvertise",
      {.prefab = "ui/event/battle_pass/bp14_minipig22/bp14_minipig22_golden_ticket_advertise"});
  WindowClass::Register<UIGoldenTicketSkipTime>(
      "UIBattlePassBaseGoldenTicketSkipTime", {.prefab = "ui/event/battle_pass/bp12_easter22/bp12_easter22_skip_time"});
  WindowClass::Register<UIBattlePassPopUpBooster>({.prefab = "ui/event/battle_pass/battle_pass_pop_up_booster"});

  WindowClass::Register<UIBattlePassAllRewards>(
      {.prefab = "ui/event/battle_pass/_shared/bp_missed_rewards", .type = UIType::DIALOG});
  WindowClass::Register<UIBattlePassBoosterBox>(
      {.prefab = "ui/event/battle_pass/battle_pass_lockbox_screen", .type = UIType::DIALOG});
  WindowClass::Register<UIBattlePassAvatarReward>(
      {.prefab = "ui/event/battle_pass/_shared/bp_reward_avatar", .type = UIType::DIALOG});
  WindowClass::Register<UIBattlePassDressReward>({.prefab = "ui/event/_shared/reward_screen", .type = UIType::DIALOG});
  // These are the names without a season's infix; AddSeason registers the same class as
  // UIBattlePassLove22Reward and the like.
  for (const char* name : {"UIBattlePassReward", "UIBattlePassClubReward"})
    WindowClass::Register<UIBattlePassReward>(name);
}

// Registers one guide class under three names, which differ in the list of lines in their row and
// in their prefab. The plain guide has two lines, Sports21 five and the week with the dress six,
// and only the last sets the second field of the row.
void AddTicketGuides() {
  using Row = UIBattlePassGuideGoldTicket::Row;
  // Short local names for the lines the guides share. REWARDS is kept here because two of the
  // three lists use it.
  constexpr const char *LIVES = UIBattlePassGuideGoldTicket::LIVES, *FRAME = UIBattlePassGuideGoldTicket::FRAME,
                       *NO_WAIT = UIBattlePassGuideGoldTicket::NO_WAIT, *REWARDS = "Вы получите особые награды";
  WindowClass::Register<UIBattlePassGuideGoldTicket>(
      "UIBattlePassGuideGoldTicket", Row{{LIVES, REWARDS}},
      {.prefab = "ui/event/battle_pass/battle_pass_guide_gold_ticket", .type = UIType::DIALOG});
  WindowClass::Register<UIBattlePassGuideGoldTicket>(
      "UIBattlePassSports21GuideGoldTicket", Row{{LIVES, NO_WAIT, FRAME, UIBattlePassGuideGoldTicket::CLUB, REWARDS}},
      {.prefab = "ui/event/battle_pass/bp02_sport/bp02_sport_guide_gold_ticket_general", .type = UIType::DIALOG});
  WindowClass::Register<UIBattlePassGuideGoldTicket>(
      "UIBattlePassWeekDressGuideGoldTicket",
      Row{{NO_WAIT, FRAME, LIVES, "Откроются закрытые награды", UIBattlePassGuideGoldTicket::BOOSTER,
           UIBattlePassGuideGoldTicket::CLUB_FRIENDS},
          true},
      {.prefab = "ui/event/battle_pass/bp_week_01/bp_week_01_guide_gold_ticket", .type = UIType::DIALOG});
}

// Registers the components of the decor as well as its windows; the selection window registers
// itself through its own Register.
void AddBackyardDecor() {
  ComponentClass::Register<BattlePassInteractiveDecor>();
  ComponentClass::Register<BattlePassInteractiveDecorHandler>();
  ComponentClass::Register<DecorPlaceholderBattlePass>();
  UIBattlePassDecorSelection::Register();
  // The house goes on while a mark is there.
  WindowClass::Register<UIInteractiveIndicator>({.prefab = "ui/interactive_mark",
                                                 .type = UIType::NONE,
                                                 .has_tint = false,
                                                 .is_exclusive = false,
                                                 .is_unique = false});
}

// Registers the windows that greet the buyer of a ticket, all of one class, with the look chosen
// by the row. The rows in bare braces fill their first field by position, so look has to stay the
// first field of the row.
void AddTicketResults() {
  using Ticket = UIBillingResultGoldenTicket;
  using enum Ticket::Look;
  WindowClass::Register<Ticket>("UIBillingResultGoldenTicket", {Icons},
                                {.prefab = "ui/event/battle_pass/battle_pass_golden_ticket_greeting_screen",
                                 .sorting_layer = "System",
                                 .type = UIType::DIALOG});
  WindowClass::Register<Ticket>("UIBillingResultGoldenTicketSports", {Revealed},
                                {.prefab = "ui/event/battle_pass/bp02_sport/bp02_sport_golden_ticket_greeting_screen",
                                 .sorting_layer = "System",
                                 .type = UIType::DIALOG});
  WindowClass::Register<Ticket>(
      "UIBillingResultGoldenTicketFireworks21", {Rows},
      {.prefab = "ui/event/battle_pass/bp04_fireworks21/bp04_fireworks21_golden_ticket_greeting_screen",
       .sorting_layer = "System",
       .type = UIType::DIALOG});
  WindowClass::Register<Ticket>(
      "UIBillingResultGoldenTicketSuperRainbow", {Plates},
      {.prefab = "ui/event/battle_pass/bp_week_booster_01/bp_week_booster_01_guide_gold_ticket_var",
       .sorting_layer = "System",
       .type = UIType::DIALOG});
  // Rows again, as for Fireworks21, but with the boosters listed too.
  WindowClass::Register<Ticket>("UIBillingResultGoldenTicketAiro21", {.look = Rows, .lists_boosters = true},
                                {.prefab = "ui/event/battle_pass/bp08_airo21/bp08_airo21_golden_ticket_greeting_screen",
                                 .sorting_layer = "System",
                                 .type = UIType::DIALOG});
  // These two add quests to what Airo21 shows. They pass only a row, without prefab, sorting layer
  // or type, unlike the windows above.
  for (const char* name : {"UIBillingResultGoldenTicketWinter21", "UIBillingResultGoldenTicketWithQuests"})
    WindowClass::Register<Ticket>(name, {.look = Rows, .lists_boosters = true, .has_quests = true});
}

}  // namespace

// Brings together all that seasons register: windows, components, events, migrations and offers.
// The layouts are described before AddSeason registers the names that go with them, and AddSeason
// itself passes no prefab.
void RegisterBattlePass() {
  DescribeSeasonWindows();
  for (const Season& season : SEASONS) AddSeason(season);
  AddCommonWindows();
  AddTicketGuides();
  AddTicketResults();
  // The first name is spelled with Sports2021, as the season's main window is. Add would build it
  // with Sports21, so these names are written out in full.
  for (const char* name : {"UIBattlePassSports2021MultiplyAnnounce", "UIBattlePassCircus21MultiplyAnnounce"})
    WindowClass::Register<UIBattlePassXMultiplyAnnounce>(name);
  UICutscenePreviewBattlePass::Register();
  AddBackyardDecor();
  RegisterSeasonEvents();
  RegisterSeasonMigrations();
  OfferKinds::Add<SpecialOfferGoldenTicket, SpecialOfferBattlePassXMultiplyAnnounce, SpecialOfferBattlePassXMultiply>();
}

}  // namespace game

// Visits to the seasons of the battle pass.
#include "battlepass/battle_pass_hub.h"
#include "battlepass/battle_pass_migration.h"
#include "battlepass/bot/battle_pass_test_extensions.h"
#include "battlepass/decor/battle_pass_replacement_monitor.h"
#include "battlepass/season_scenes.h"
#include "battlepass/tickets/ui_golden_ticket.h"
#include "battlepass/track/ui_battle_pass_rewards_behaviour.h"
#include "battlepass/windows/ui_battle_pass_all_rewards.h"
#include "battlepass/windows/ui_battle_pass_booster_box.h"
#include "battlepass/windows/ui_battle_pass_main_base.h"
#include "engine/device/preferences.h"
#include "match3/mode/result/ui_m3_loss.h"
#include "match3/view/ui_m3.h"
#include "progression/record_names.h"
#include "progression/rewards/reward_utils.h"
#include "records/progression/rewards.h"
#include "testing/game/played_game.h"
#include "testing/game/staged_offers.h"
#include "testing/game/still_there.h"
#include "testing/game/test_season.h"
#include "testing/game/world_touch.h"
#include "testing/visits/visits.h"
#include "tutorials/tutorial.h"
#include "ui/place.h"
#include "world/camera/idle_camera_control.h"
#include "world/idle/game_mode_idle.h"
#include "world/locations/location.h"
#include "world/scene/world_scene_context.h"

namespace game {
namespace {

// One row of STOPS: which season runs, what the player owns in it, and what is opened then. Since
// open is a plain function pointer, a lambda in a row cannot capture anything and gets all it
// needs from the pass or from globals.
struct Stop {
  const char* name;
  const char* about;
  const char* season;
  int medals;
  void (*open)(BattlePass&);
  bool is_vip = false;
};

void OpenMain(BattlePass& pass) {
  pass.OpenMainUI();
}

// Opens either of the two adverts, which differ only in the window's configuration. The rows that
// use it give 60 medals, the same number that the rewards are updated with here; keep the two in
// step.
void Advertise(BattlePass& pass, const ConfUI& window) {
  pass.GetProgress().rewards.UpdateRewardsStates(60, G::GetTimeStamp());
  // The advert gets its season through init, because it is opened by hand and not by the pass. The
  // pointer leads to the running season, not to a local.
  const auto init = [&pass](UIBattlePassGoldenTicketBase& advert) {
    advert.conf = pass.GetProto();
    advert.battle_pass = &pass;
  };
  UI::OpenAsync<UIBattlePassGoldenTicketBase>(window, {.init = init}).Forget();
}

// Makes a lesson new again, so that it can come during the visit. Skipping is switched off for all
// lessons, not just this one, and nothing here switches it on again.
void Forget(std::uint32_t lesson) {
  Tutorial::debug_skip_all.Set(false);
  G::self->tutorial->SetTutorialState(lesson, EnumTutorialState::Inactive);
}

// Brings the rewards up to 60 medals and claims them, returning what was given. The update has to
// come first, as ApplyRewards works on the states it leaves. It passes 0 where Advertise passes
// the present time.
std::vector<ClaimedReward> EarnAll(BattlePass& pass) {
  pass.GetProgress().rewards.UpdateRewardsStates(60, 0);
  return pass.ApplyRewards();
}

// The visits that differ only in season, medals, ticket and window. The first row has a second
// use: ShowTasks and AskAboutReward visit STOPS[0] and rely on it to open the main window, so a
// new row must not be put before it.
const Stop STOPS[] = {
    {"season", "a season's track, before its first reward", "@season/post_roads", 4, OpenMain},
    {"season_gain", "medals that open three steps", "@season/post_roads", 20, OpenMain},
    {"season_ticket_owner", "the golden row is open", "@season/post_roads", 30, OpenMain, true},
    {"season_fair", "a season without tasks", "@season/honey_fair", 17, OpenMain},
    {"season_lanterns", "the shortest season", "@season/lantern_night", 9, OpenMain},
    {"season_won", "every step is won, and the last chest opens again and again", "@season/post_roads", 0,
     [](BattlePass& pass) {
       // The row itself gives no medals; the rewards are updated with 200 here instead, and
       // claimed before the window opens.
       pass.GetProgress().rewards.UpdateRewardsStates(200, 0);
       pass.ApplyRewards();
       // One lesson is marked as complete and the other made new, so that of these two only the
       // one about the super box is left to come. Both states have to be set before the main
       // window opens.
       G::self->tutorial->SetTutorialState(pass.GetProto()->tutorial_lite_id, EnumTutorialState::Complete);
       Forget(pass.GetProto()->tutorial_super_box_id);
       pass.OpenMainUI();
     },
     true},
    {"season_welcome", "a season begins", "@season/post_roads", 0, [](BattlePass& pass) { pass.OpenWelcomeUI(); }},
    {"season_guide", "what a season is about", "@season/post_roads", 0,
     [](BattlePass& pass) { pass.OpenGuideGeneralUI(); }},
    {"season_medals", "how medals are earned", "@season/post_roads", 0,
     [](BattlePass& pass) { pass.OpenGuideEarnMedalsUI(); }},
    {"season_ticket", "the golden ticket is on sale", "@season/post_roads", 0,
     [](BattlePass& pass) { pass.OpenGoldenTicketInfoUI(); }},
    {"season_advert", "rewards that the ticket would open at once", "@season/post_roads", 60,
     [](BattlePass& pass) { Advertise(pass, pass.GetProto()->golden_ticket_advertise); }},
    {"season_alt_advert", "the same, added up", "@season/post_roads", 60,
     [](BattlePass& pass) { Advertise(pass, pass.GetProto()->golden_ticket_alt_advertise); }},
    {"season_ticket_booster", "the booster that comes with the ticket", "@season/post_roads", 0,
     [](BattlePass&) { UI::OpenAsync<UIBattlePassPopUpBooster>().Forget(); }},
    {"season_ticket_guide", "what the ticket is good for", "@season/post_roads", 0,
     [](BattlePass& pass) { pass.OpenGuideGoldenTicketUI(); }},
    {"season_ticket_guide_of_seven", "the longest list of what the ticket is good for", "@season/post_roads", 0,
     [](BattlePass&) { UI::OpenAsync(WindowClass::Named("UIBattlePassWeekDressGuideGoldTicket")).Forget(); }},
    {"season_skip_time", "rewards that have to wait", "@season/post_roads", 60,
     [](BattlePass& pass) {
       // Updated with the present time, as in Advertise, and not claimed, so that there are still
       // rewards to wait for. The 100 coins below are made up for the window and do not come from
       // the track.
       pass.GetProgress().rewards.UpdateRewardsStates(60, G::GetTimeStamp());
       pass.OpenGoldenTicketSkipTimeUI({}, IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), 100));
     }},
    {"season_ending", "a season is over", "@season/post_roads", 0, [](BattlePass& pass) { pass.OpenEndingUI(); }},
    {"season_ending_rewards", "a season is over, and rewards are left", "@season/post_roads", 60,
     [](BattlePass& pass) { pass.OpenEndingWithRewardsUI(EarnAll(pass)); }},
    {"season_all_rewards", "what the player had not claimed", "@season/post_roads", 60,
     [](BattlePass& pass) {
       SettledItems items;
       // Claims the rewards, but shows only those that are not booster boxes: if money and two
       // boxes were given, the list holds the money alone.
       for (const auto& [item, given] : EarnAll(pass))
         if (!G::self->conf->Find<ProtoBoosterBox>(item.proto_id)) items.push_back(item);
       UIBattlePassAllRewards::Open(items, {});
     }},
    {"season_box", "a box of the track", "@season/post_roads", 0,
     [](BattlePass& pass) {
       const auto& box = G::self->conf->Get<ProtoBoosterBox>("@season/box/large");
       // Show is given a number one lower than the box's icon, so an icon of 3 becomes 2. The cast
       // comes before the subtraction, which is therefore done on a signed number.
       UIBattlePassBoosterBox::Show(*pass.GetProto(), int(box.icon) - 1, RewardUtils::GetAllUniqueItems(box.reward),
                                    nullptr, {});
     }},
    {"season_reward", "a reward of the track", "@season/post_roads", 0,
     [](BattlePass& pass) {
       // The reward is made on the spot, so this window does not depend on what the track holds or
       // on how many medals there are.
       pass.OpenRewardUI(IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), 500),
                         UIBattlePassRewardBase::DEFAULT_TITLE_TEXT, UIBattlePassRewardBase::DEFAULT_BOTTOM_TEXT, {});
     }},
    {"season_avatar", "an avatar of the track", "@season/post_roads", 0,
     [](BattlePass& pass) {
       pass.OpenRewardUI(IInventory::MakeItem(G::self->conf->ValidID("@item/battle_pass/avatar/post_roads"), 1),
                         UIBattlePassRewardBase::DEFAULT_TITLE_TEXT, UIBattlePassRewardBase::DEFAULT_BOTTOM_TEXT, {});
     }},
};

// Not every season sells a ticket.
void SellTicket(BattlePass& season) {
  // An id of zero means that the season has no such offer, and then nothing is staged. Otherwise
  // the id is turned into a short name, the form in which DoubleMedals names its offer too.
  if (const std::uint32_t offer = season.GetProto()->offer_golden_ticket) StagedOffers::Run(ShortAlias(offer));
}

// Plays one row. The season has to run first, since the ids of its medals and of its ticket are
// read from its own rewards. The offer and the items come before open, so that the window finds
// them in place. For season_ticket_owner this means 30 medals, one ticket item, and then the main
// window.
void Visit(const Stop& stop, PlayedGame& game) {
  game.ComeHome();
  BattlePass& pass = RunSeason(stop.season);
  SellTicket(pass);
  game.inventory().Add(pass.GetProgress().rewards.GetMedalProtoId(), stop.medals);
  if (stop.is_vip) game.inventory().Add(pass.GetProgress().rewards.GetVipProtoId(), 1);
  stop.open(pass);
  game.Step(5);
}

void ShowTasks(PlayedGame& game) {
  Visit(STOPS[0], game);
  game.Press("tabs/quests");
  game.Step(3);
}

// Completes the daily and the permanent tasks and then shows them. A season must be running
// already, which both callers see to. It is looked up here rather than passed in, because
// FinishTheLastTasks restarts the game in between and a reference from before would belong to the
// old run.
void OpenFinishedTasks(PlayedGame& game) {
  BattlePass& season = *BattlePassTestExtensions::GetCurrentBattlePass();
  game.Step(2);
  // Both lists are completed before the main window opens, so the window meets tasks that are
  // already done.
  BattlePassTestExtensions::CompleteQuests(season.GetQuests()->quest_daily);
  BattlePassTestExtensions::CompleteQuests(season.GetQuests()->quest_permanent);
  season.OpenMainUI();
  game.Step(16);
  game.Press("tabs/quests");
  game.Step(8);
}

void FinishTasks(PlayedGame& game) {
  game.ComeHome();
  RunSeason("@season/post_roads");
  OpenFinishedTasks(game);
}

// Like FinishTasks, but close to the season's end.
void FinishTheLastTasks(PlayedGame& game) {
  game.ComeHome();
  // Restart is given the season's remaining time less one hour: with ten hours left, that is nine.
  // The pass is used only within this expression and not kept over the restart.
  game.Restart(RunSeason("@season/post_roads").SecondsLeft() - game.HOUR);
  // The restart has begun the game anew, so the player has to come home once more before the tasks
  // are opened.
  game.ComeHome();
  OpenFinishedTasks(game);
}

// Completes the permanent tasks only and leaves the daily ones alone, then opens the window for
// skipping time by hand, with no reward named, unlike the season_skip_time row.
void WaitForTasks(PlayedGame& game) {
  game.ComeHome();
  BattlePass& season = RunSeason("@season/post_roads");
  game.Step(2);
  BattlePassTestExtensions::CompleteQuests(season.GetQuests()->quest_permanent);
  season.OpenGoldenTicketSkipTimeUI({});
  game.Step(5);
}

// Taps one reward of the track. Columns count from zero and must exist in the track; row 0 is the
// free plate, and every other value means the paid one. The arguments 3 and 0 therefore tap the
// free plate of the fourth column.
void AskAboutReward(PlayedGame& game, int column, int row) {
  Visit(STOPS[0], game);
  const auto& track =
      *StillThere(UI::Find<UIBattlePassMainBase>()).Owner().GetInChildren<UIBattlePassRewardsBehaviour>();
  const Place step = track.GetColumns()[column]->Owner();
  // The plate is looked up beneath the chosen column, since its name alone does not say which step
  // is meant. Its place on the screen is then tapped.
  game.Tap(Harness::ScreenPoint(step[row == 0 ? "plate_free" : "plate_paid"]));
  game.Step(1);
}

void AskForLives(PlayedGame& game) {
  game.ComeHome();
  RunSeason("@season/post_roads");
  game.Press("heart_icon");
  game.Step(3);
}

// Loses a level without using up its moves: one move is made, and the end is then declared by
// hand.
void RunOutOfMoves(PlayedGame& game) {
  game.ComeHome();
  game.inventory().Add(RunSeason("@season/post_roads").GetProgress().rewards.GetMedalProtoId(), 4);
  game.OpenLevel();
  game.MakeMove();
  // The move has to settle, tasks included, before the game is ended, or the end would fall into
  // the middle of it.
  game.StepUntil([] { return UIM3::active->m3->IsIdle({.check_tasks = true}); });
  // A loss with moves on sale leads to the window awaited next; closing that window declines the
  // offer and lets the loss go on.
  UIM3::active->EndGame({.is_win = false, .can_buy_moves = true});
  game.Await<UIM3LossBuyMoves>();
  game.Press("close_btn");
  game.Step(2);
}

// The offer is staged before the bank is opened, so that the ticket can be among the goods when
// the window is filled.
void OpenBank(PlayedGame& game) {
  game.ComeHome();
  SellTicket(RunSeason("@season/post_roads"));
  game.Press("coins_counter/plate/plus");
  game.Step(4);
}

void DoubleMedals(PlayedGame& game) {
  game.ComeHome();
  RunSeason("@season/post_roads");
  // Has to run before the play button is pressed, since the window that follows is the one to show
  // the doubling.
  StagedOffers::Run("double_medals");
  game.Press("play_btn");
  game.Step(4);
}

void WinDecor(PlayedGame& game) {
  game.ComeHome();
  const ProtoBattlePass& season = *RunSeason("@season/post_roads").GetProto();
  // The lesson is made new before the decor arrives, because it is the arrival that should set it
  // off. Added the other way round, the decor could meet a lesson that is skipped.
  Forget(season.tutorial_on_decor_id);
  game.inventory().Add(season.tutorial_on_decor_decor, 1);
  // Any lesson that keeps the tutorial busy satisfies this; if none does, the visit fails with
  // these words.
  game.Require(game.StepUntil([] { return G::self->tutorial->IsBusy(); }, 30), "No lesson comes");
  game.Step(2);
}

void PlayScene(PlayedGame& game) {
  game.ComeHome();
  const std::uint32_t scene = RunSeason("@season/post_roads").GetProto()->cutscene_intro;
  // The scene is loaded by its id, past the season's own opening. The function handed over brings
  // up the house's HUD, which is not opened anywhere else here.
  LoadBattlePassCutscene(scene, [] { G::self->idle_mode->OpenIdleHud(); });
  game.Step(5);
}

// No season runs here: the decors of three seasons are simply put into the inventory.
void StandInHall(PlayedGame& game) {
  for (const char* decor :
       {"post_roads/decor1", "post_roads/decor2", "post_roads/decor3", "honey_fair/decor1", "lantern_night/decor1"})
    game.inventory().Add(G::self->conf->ValidID("@item/battle_pass/season/" + std::string(decor)), 1);
  // Set after the decors are added and before the restart, so that the game that starts next finds
  // both the flag and the items.
  engine::Preferences::Get().SetInt(BattlePassMigration::PREF_KEY_FORCE, 1);
  game.Restart();
  game.ComeHome();
  // FocusCameraOn returns how long the camera takes, and half a unit is added for it to come to
  // rest: a way of 1.5 makes a step of 2.
  game.Step(G::self->idle_mode->camera_control->FocusCameraOn(game.Get(HallPath("middle"))) + 0.5f);
}

// The decor that the seasons have brought stands behind the house.
void ChooseDecor(PlayedGame& game) {
  game.ComeHome();
  const char* const decors[] = {"@item/battle_pass/decor/signpost", "@item/battle_pass/decor/dovecote",
                                "@item/battle_pass/decor/stall", "@item/battle_pass/decor/lanterns"};
  for (const char* decor : decors) game.inventory().Add(G::self->conf->ValidID(decor), 1);
  const Location& house = *G::self->location_context->current_location();
  // The search includes inactive objects, because the placeholder need not be active while the
  // player is in the house.
  auto* place = house.Owner().GetInChildren<DecorPlaceholderBattlePass>(engine::Search::AlsoInactive);
  // The second of the four decors, the dovecote, is selected before the shop opens, so the shop
  // starts with a choice already made. All four are owned by then.
  BattlePassDecorState::SetSelectedDecor(place->slot, G::self->conf->ValidID(decors[1]), false);
  BattlePassReplacementMonitor::battle_pass_replacement_monitor->OpenUIShop(place->Owner());
  game.Step(4);
}

}  // namespace

void AddSeasonVisits(Visits& visits) {
  // Each lambda keeps a reference to its row. That holds because STOPS lives as long as the
  // program and the loop variable is a reference; with a copy in the loop, the leads would outlive
  // what they refer to.
  for (const Stop& stop : STOPS)
    visits.push_back({.name = stop.name,
                      .about = stop.about,
                      .level = 26,
                      .knows_everything = true,
                      .lead = [&stop](PlayedGame& game) { Visit(stop, game); }});
  visits.push_back({.name = "season_tasks",
                    .about = "a season's daily and permanent tasks",
                    .level = 26,
                    .knows_everything = true,
                    .lead = ShowTasks});
  visits.push_back({.name = "season_tasks_done",
                    .about = "a season's tasks, as they are done",
                    .level = 26,
                    .knows_everything = true,
                    .lead = FinishTasks});
  visits.push_back({.name = "season_tasks_last",
                    .about = "no more tasks come before a season's end",
                    .level = 26,
                    .knows_everything = true,
                    .lead = FinishTheLastTasks});
  visits.push_back({.name = "season_tasks_wait",
                    .about = "the next of a season's tasks has to wait",
                    .level = 26,
                    .knows_everything = true,
                    .lead = WaitForTasks});
  // Wrapped in a lambda because a lead takes only the game, while the column and the row have to
  // be chosen here.
  visits.push_back({.name = "season_tooltip",
                    .about = "what a reward of the track is",
                    .level = 26,
                    .knows_everything = true,
                    .lead = [](PlayedGame& game) { AskAboutReward(game, 3, 0); }});
  visits.push_back({.name = "season_lives",
                    .about = "more lives, with the season's ticket",
                    .level = 26,
                    .knows_everything = true,
                    .lead = AskForLives});
  visits.push_back({.name = "season_loss",
                    .about = "what a lost level would have brought to the season",
                    .level = 26,
                    .knows_everything = true,
                    .lead = RunOutOfMoves});
  visits.push_back({.name = "season_bank",
                    .about = "the season's ticket in the bank",
                    .level = 26,
                    .knows_everything = true,
                    .lead = OpenBank});
  visits.push_back({.name = "season_double_medals",
                    .about = "levels bring twice the season's medals",
                    .level = 26,
                    .knows_everything = true,
                    .lead = DoubleMedals});
  visits.push_back({.name = "season_decor_lesson",
                    .about = "what becomes of a season's decor",
                    .level = 26,
                    .knows_everything = true,
                    .lead = WinDecor});
  visits.push_back({.name = "season_scene",
                    .about = "the scene that begins a season",
                    .level = 26,
                    .knows_everything = true,
                    .lead = PlayScene});
  visits.push_back({.name = "season_decors",
                    .about = "all that the seasons bring into the hall",
                    .level = 26,
                    .knows_everything = true,
                    .lead = StandInHall});
  visits.push_back({.name = "season_backyard",
                    .about = "choosing among the decors of the seasons",
                    .level = 26,
                    .knows_everything = true,
                    .lead = ChooseDecor});
}

}  // namespace game

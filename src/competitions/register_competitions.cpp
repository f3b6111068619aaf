#include "competitions/register_competitions.h"

#include <string>

#include "competitions/derby/windows/register_race_windows.h"
#include "competitions/rainbow_rush/register_rainbow_rush.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_race_start.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_race_table.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_rush_welcome.h"
#include "competitions/regatta/register_regatta.h"
#include "competitions/regatta/windows/ui_regatta.h"
#include "competitions/regatta/windows/ui_regatta_start_round.h"
#include "competitions/river_rumble/register_river_rumble.h"
#include "competitions/river_rumble/windows/ui_river_rumble_choose_opponent.h"
#include "competitions/tmnt_windows.h"
#include "competitions/tournaments/windows/ui_tmnt_table.h"
#include "competitions/win_streak/windows/ui_win_streak_bee.h"
#include "competitions/win_streak/windows/ui_win_streak_sheep.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"

namespace game {
namespace {

void RegisterTournaments() {
  WindowClass::Register<UITmntBakeryMarathon>({.prefab = "ui/event/bakery_marathon/bakery_marathon_main_screen"});
  WindowClass::Register<UITmntBakeryMarathonWelcome>({.prefab = "ui/event/bakery_marathon/bakery_marathon_welcome"});
  WindowClass::Register<UITmntBugz>({.prefab = "ui/garden_walk_list"});
  WindowClass::Register<UITmntBugzWelcome>({.prefab = "ui/garden_walk_presentation", .type = UIType::DIALOG});
  WindowClass::Register<UITmntChamps>({.prefab = "ui/high_society_list"});
  WindowClass::Register<UITmntChampsWelcome>({.prefab = "ui/high_society_welcome_info"});
  WindowClass::Register<UITmntChest>({.prefab = "ui/club_cache_list"});
  WindowClass::Register<UITmntChestCongrats>({.prefab = "ui/club_cache_congratulations_present"});
  WindowClass::Register<UITmntChestWelcome>({.prefab = "ui/club_tournament_presentation"});
  WindowClass::Register<UITmntClubs>({.prefab = "ui/club_tournament_list"});
  WindowClass::Register<UITmntClubsWelcome>({.prefab = "ui/club_tournament_presentation"});
  WindowClass::Register<UITmntIncomingAnnouncement>({.prefab = "ui/club_announcement"});
  WindowClass::Register<UITmntIndividual>({.prefab = "ui/assembly_list"});
  WindowClass::Register<UITmntIndividualLeagues>({.prefab = "ui/assembly_leagues", .type = UIType::DIALOG});
  WindowClass::Register<UITmntIndividualWelcome>({.prefab = "ui/assembly_welcome_info", .type = UIType::DIALOG});
  WindowClass::Register<UITmntNewLeagueCongrats>({.prefab = "ui/assembly_congratulation"});
  WindowClass::Register<UITmntRainbowRush>({.prefab = "ui/event/rainbow_rush/rainbow_rush_main_screen"});
  WindowClass::Register<UITmntRainbowRushStartEvent>({.prefab = "ui/event/rainbow_rush/rainbow_rush_start_event"});
  WindowClass::Register<UITmntRainbowRushWelcome>({.prefab = "ui/event/rainbow_rush/rainbow_rush_welcome"});
  WindowClass::Register<UITmntRewardCongrats>({.prefab = "ui/assembly_present"});
  WindowClass::Register<UITmntRewardsOnlyCongrats>({.prefab = "ui/booster_reward", .type = UIType::DIALOG});
  UITmntInfo::RegisterRows();
  for (const std::string difficulty : {"Normal", "Hard", "VeryHard"}) {
    WindowClass::Register<UITmntClubsWinCup>("UITmntClubsWinCup" + difficulty);
    WindowClass::Register<UITmntIndividualMedalAndScore>("UITmntIndividualMedalAndScore" + difficulty);
  }
}

// Windows whose names are made up, or come from a list.
void DescribeCompetitionsWindows() {
  WindowClass::Describe({
      {"UITmntBakeryMarathonInfo",
       {.prefab = "ui/event/bakery_marathon/bakery_marathon_guide_general", .type = UIType::DIALOG}},
      {"UITmntChampsInfo", {.prefab = "ui/high_society_tutorial", .type = UIType::DIALOG}},
      {"UITmntChestInfo", {.prefab = "ui/high_society_tutorial", .type = UIType::DIALOG}},
      {"UITmntClubsInfo", {.prefab = "ui/high_society_tutorial", .type = UIType::DIALOG}},
      {"UITmntClubsWinCupHard", {.prefab = "ui/m3_club_tournament_reward_hard", .type = UIType::DIALOG}},
      {"UITmntClubsWinCupNormal", {.prefab = "ui/m3_club_tournament_reward", .type = UIType::DIALOG}},
      {"UITmntClubsWinCupVeryHard", {.prefab = "ui/m3_club_tournament_reward_veryhard", .type = UIType::DIALOG}},
      {"UITmntIndividualMedalAndScoreHard", {.prefab = "ui/assembly_gift_medals_hard"}},
      {"UITmntIndividualMedalAndScoreNormal", {.prefab = "ui/assembly_gift_medals"}},
      {"UITmntIndividualMedalAndScoreVeryHard", {.prefab = "ui/assembly_gift_medals_veryhard"}},
      {"UIWinStreakBeeInSheepsClothing", {.prefab = "ui/event/win_streak/ws_sheep/ws_sheep22_main_screen"}},
      {"UIWinStreakSheep", {.prefab = "ui/event/win_streak/ws_sheep/ws_sheep_main_screen"}},
  });
}

}  // namespace

void RegisterCompetitions() {
  DescribeCompetitionsWindows();
  RegisterRaceWindows();
  RegisterRainbowRush();
  RegisterRegatta();
  WindowClass::Register<UIWinStreakBee>({.prefab = "ui/event/win_streak/ws_bee/ws_bee_main_screen_new"});
  RegisterRiverRumble();
  UIWinStreakSheep::RegisterRows();
  RegisterTournaments();
  NeedsOpener::Add<UITmntTable, UITmntWelcome, UITmntIndividualWelcome, UIRainbowRaceTable, UIRainbowRaceStart,
                   UIRainbowRushWelcome, UIRegattaBase, UIRegattaStartRound, UIRiverRumbleChooseOpponent,
                   UIWinStreakMainBase>();
}

}  // namespace game

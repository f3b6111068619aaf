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
  WindowClass::Register<UITmntBakeryMarathon>();
  WindowClass::Register<UITmntBakeryMarathonWelcome>();
  WindowClass::Register<UITmntBugz>();
  WindowClass::Register<UITmntBugzWelcome>();
  WindowClass::Register<UITmntChamps>();
  WindowClass::Register<UITmntChampsWelcome>();
  WindowClass::Register<UITmntChest>();
  WindowClass::Register<UITmntChestCongrats>();
  WindowClass::Register<UITmntChestWelcome>();
  WindowClass::Register<UITmntClubs>();
  WindowClass::Register<UITmntClubsWelcome>();
  WindowClass::Register<UITmntIncomingAnnouncement>();
  WindowClass::Register<UITmntIndividual>();
  WindowClass::Register<UITmntIndividualLeagues>();
  WindowClass::Register<UITmntIndividualWelcome>();
  WindowClass::Register<UITmntNewLeagueCongrats>();
  WindowClass::Register<UITmntRainbowRush>();
  WindowClass::Register<UITmntRainbowRushStartEvent>();
  WindowClass::Register<UITmntRainbowRushWelcome>();
  WindowClass::Register<UITmntRewardCongrats>();
  WindowClass::Register<UITmntRewardsOnlyCongrats>();
  UITmntInfo::RegisterRows();
  for (const std::string difficulty : {"Normal", "Hard", "VeryHard"}) {
    WindowClass::Register<UITmntClubsWinCup>("UITmntClubsWinCup" + difficulty);
    WindowClass::Register<UITmntIndividualMedalAndScore>("UITmntIndividualMedalAndScore" + difficulty);
  }
}

}  // namespace

void RegisterCompetitions() {
  RegisterRaceWindows();
  RegisterRainbowRush();
  RegisterRegatta();
  WindowClass::Register<UIWinStreakBee>();
  RegisterRiverRumble();
  UIWinStreakSheep::RegisterRows();
  RegisterTournaments();
  NeedsOpener::Add<UITmntTable, UITmntWelcome, UITmntIndividualWelcome, UIRainbowRaceTable, UIRainbowRaceStart,
                   UIRainbowRushWelcome, UIRegattaBase, UIRegattaStartRound, UIRiverRumbleChooseOpponent,
                   UIWinStreakMainBase>();
}

}  // namespace game

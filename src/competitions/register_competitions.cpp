#include "competitions/register_competitions.h"

#include "competitions/derby/windows/register_race_windows.h"
#include "competitions/regatta/register_regatta.h"
#include "competitions/river_rumble/register_river_rumble.h"
#include "competitions/win_streak/windows/ui_win_streak_bee.h"
#include "competitions/win_streak/windows/ui_win_streak_sheep.h"
#include "ui/windows/window_class.h"

namespace game {

void RegisterCompetitions() {
  RegisterRaceWindows();
  RegisterRegatta();
  WindowClass::Register<UIWinStreakBee>();
  RegisterRiverRumble();
  UIWinStreakSheep::RegisterRows();
}

}  // namespace game

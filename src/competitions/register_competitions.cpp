/*
 * Gathers the registrations of the single competitions behind one call, so that a caller need not
 * know them; a further competition gets its own line in the list.
 */
#include "competitions/register_competitions.h"

#include "competitions/derby/windows/register_race_windows.h"
#include "competitions/rainbow_rush/register_rainbow_rush.h"
#include "competitions/regatta/register_regatta.h"
#include "competitions/river_rumble/register_river_rumble.h"
#include "competitions/tournaments/register_tournaments.h"
#include "competitions/win_streak/register_win_streaks.h"

namespace game {

void RegisterCompetitions() {
  RegisterRaceWindows();
  RegisterRainbowRush();
  RegisterRegatta();
  RegisterRiverRumble();
  RegisterTournaments();
  RegisterWinStreaks();
}

}  // namespace game

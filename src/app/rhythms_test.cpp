// Players who come every day, every second or third one, or once a week, for weeks. All that runs for a while must
// leave each of them time for it, and what has ended meanwhile must not keep them from the house.
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <string>

#include "battlepass/battle_pass.h"
#include "battlepass/battle_pass_hub.h"
#include "engine/canvas/button.h"
#include "events/gvnt_extensions.h"
#include "events/gvnt_hub.h"
#include "minievents/mesa_manager.h"
#include "records/battlepass/battle_pass.h"
#include "records/minievents/mini_events.h"
#include "testing/game/with_everything.h"
#include "testing/visits/reach.h"

namespace game {
namespace {

constexpr int DAYS_PLAYED = 20, LEAST_VISITS = 5, LEVELS_A_VISIT = 3;
constexpr int HOURS_TO_SPARE = 3;
constexpr int DAYS_TO_BE_MISSED = 3;
constexpr int SEASONS = 3;  // which come in this time
constexpr int MOST_TAPS = 6, MOST_TAPS_AFTER_DAYS = 10;

struct Rhythm {
  int hours;
  int first_level;  // who comes seldom begins later, to meet as much in the same time
};

class Rhythms : public testing::TestWithParam<Rhythm> {
 protected:
  static GameState Player(int level) {
    GameState state = WithEverything(level);
    state.has_offers = true;
    return state;
  }

  std::string Who() const { return Format("Who comes every {0} hours ", {hours}); }

  const Selectable* FindWayOn() const {
    const auto controls = ControlsInReach();
    for (const char* way : {"continue_btn", "close_btn", "skip_btn", "green_btn"})
      for (const Selectable* control : controls)
        if (control->Owner().Name() == way) return control;
    return nullptr;
  }

  // Nobody taps before all stands still.
  void TapOn() {
    game.StepUntil([this] { return game.IsAtHome() || (IsWaitOver() && FindWayOn()); }, 20);
    game.Step(1.5f);
    const Selectable* const way = game.IsAtHome() ? nullptr : FindWayOn();
    if (!way) return;
    taps.push_back(game.OpenWindows());
    game.Tap(Harness::ScreenPoint(way->Owner()));
    game.Step(1);
  }

  void EnterTheHouse(int day) {
    constexpr float QUIET = 2;
    taps.clear();
    game.windows_seen.clear();
    for (int attempts = 0; attempts < 40; ++attempts) {
      if (game.IsAtHome() && !game.StepUntil([this] { return !game.IsAtHome(); }, QUIET)) break;
      TapOn();
    }
    EXPECT_LE(taps.size(), hours > 24 ? MOST_TAPS_AFTER_DAYS : MOST_TAPS)
        << Who() << "must tap so often before the house is free on day " << day << ": " << testing::PrintToString(taps);
    const bool was_missed = day > 1 && hours >= DAYS_TO_BE_MISSED * 24;
    EXPECT_EQ(game.windows_seen.contains("UIAbsenceReward"), was_missed) << Who() << "is back on day " << day;
  }

  // The player goes away, and what runs has so much time left.
  void Leave(const std::string& name, std::uint32_t seconds_left) { hours_left[name] = int(seconds_left / game.HOUR); }

  void LeaveAllThatRuns() {
    const BattlePass* const season = G::self->battle_pass_hub->FindActive();
    if (season && season->GetProgress().HasSeenIntro()) Leave(season->GetProto()->strid, season->SecondsLeft());
    for (const GvntBase* event : G::self->gvnt_hub->available)
      if (event->progress().HasSeenIntro() && event->SecondsLeft() > 0)
        Leave(event->base_config.strid, event->SecondsLeft());
    const MesaManager& mini_events = *G::self->mesa_manager;
    for (int i = 0; i < mini_events.Count(); ++i)
      if (const MesaBase& mesa = *mini_events.GetAt(i); mesa.IsActive()) Leave(mesa.conf.strid, mesa.GetTimeLeft());
  }

  const int hours = GetParam().hours;
  PlayedGame game{Player(GetParam().first_level)};
  std::vector<std::string> taps;          // the windows at each
  std::map<std::string, int> hours_left;  // of all that was met, at the last visit to it
};

TEST_P(Rhythms, LeaveTimeForAllThatComes) {
  const std::uint32_t begin = game.now();
  for (int visit = 0; visit < LEAST_VISITS || visit * hours < DAYS_PLAYED * 24; ++visit) {
    EnterTheHouse(visit * hours / 24 + 1);
    for (int level = 0; level < LEVELS_A_VISIT; ++level) game.WinLevel();
    game.ComeHome();
    LeaveAllThatRuns();
    game.Restart(begin + (visit + 1) * hours * game.HOUR - game.now());
  }

  Configs& records = *G::self->conf;
  const auto seasons = std::ranges::count_if(
      hours_left, [&](const auto& met) { return records.Find<ProtoBattlePass>(Configs::ID(met.first)) != nullptr; });
  EXPECT_GE(seasons, SEASONS) << Who() << "has missed a season";
  for (const GvntBase* event : G::self->gvnt_hub->available)
    EXPECT_TRUE(event->progress().HasSeenIntro() || !GvntExtensions::IsFinishedOrTimedOut(*event))
        << Who() << "has missed the event " << event->base_config.strid;
  // There are more mini-events than come in this time.
  records.Foreach<ConfMesa>(
      [&](const ConfMesa& mesa) { hours_left.emplace(mesa.strid, mesa.duration / game.HOUR % hours); });
  for (const auto& [name, left] : hours_left)
    EXPECT_GE(left, HOURS_TO_SPARE) << Who() << "has no time left for " << name << " at the last visit to it";
}

INSTANTIATE_TEST_SUITE_P(Every, Rhythms,
                         testing::Values(Rhythm{24, 17}, Rhythm{37, 20}, Rhythm{48, 21}, Rhythm{72, 24},
                                         Rhythm{168, 24}),
                         [](const auto& rhythm) { return std::to_string(rhythm.param.hours) + "Hours"; });

}  // namespace
}  // namespace game

/*
 * Adds the visits in which competitions and events run, at the end of the caller's list. The win
 * streaks share one lead and differ by level, which decides the streak that comes. The two crowded
 * visits need work before the game starts: one clears a saved preference, the other fills the
 * services of the gateway. Their leads then only walk to the picture.
 */
#include "competitions/win_streak/windows/ui_win_streak_bee.h"
#include "competitions/win_streak/windows/ui_win_streak_sheep.h"
#include "engine/device/preferences.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "testing/game/event_at_home.h"
#include "testing/game/played_game.h"
#include "testing/game/played_tmnt.h"
#include "testing/gateway/derby_service.h"
#include "testing/gateway/live_events_service.h"
#include "testing/gateway/rainbow_rush_service.h"
#include "testing/gateway/regatta_service.h"
#include "testing/gateway/river_rumble_service.h"
#include "testing/visits/visits.h"

namespace game {
namespace {

// Runs as before_start, so that the services already hold their competitions when the game first
// asks. The four timed ones get the same length and so stay open together.
void HoldEverything(PlayedGame& game) {
  const auto two_days = std::uint32_t(2 * game.DAY);
  game.gateway.Get<DerbyService>().Begin(two_days, 8);
  game.gateway.Get<RainbowRushService>().Begin(two_days);
  game.gateway.Get<RiverRumbleService>().Begin(two_days);
  game.gateway.Get<RegattaService>().Hold(two_days);
  game.gateway.Get<LiveEventsService>().Announce(EnumGvntType::Christmas);
  PlayedTmnt::Announce(game, EnumTmntType::BakeryMarathon);
}

}  // namespace

// The streaks follow each other, by the player's level.
void AddCompetitionVisits(Visits& visits) {
  // The lambda holds the list by reference, which is fine as it is only called within this
  // function. The lead inside captures nothing and can be kept in the list.
  const auto add = [&](const char* name, const char* about, int level) {
    visits.push_back({.name = name,
                      .about = about,
                      .level = level,
                      .knows_everything = true,
                      .has_win_streaks = true,
                      .lead = [](PlayedGame& game) {
                        // Waiting for the common base lets one lead serve both the bee's and the
                        // sheep's windows.
                        game.Await<UIWinStreakMainBase>();
                        game.Step(4);
                      }});
  };
  visits.push_back(
      {.name = "evening",
       .about = "the house with all that runs at the 40th level",
       .level = 40,
       .stock = {{EnumStock::MONEY, 4000}, {EnumStock::M3_STAR, 5}},
       .knows_everything = true,
       .has_win_streaks = true,
       .has_daily_quests = true,
       .has_battle_pass = true,
       .has_mini_events = true,
       .before_start = [](PlayedGame&) { engine::Preferences::Get().Delete("GvntScheduleDemo_CurrentBP"); },
       .lead = [](PlayedGame& game) { game.ComeHome(); }});
  visits.push_back({.name = "busy_start",
                    .about = "the window before a level that counts for everything at once",
                    .level = 50,
                    .knows_everything = true,
                    .with_server = true,
                    .before_start = HoldEverything,
                    .lead = [](PlayedGame& game) {
                      // The event is met first, as its window would otherwise stand between the
                      // player and the play button.
                      MeetEvent(game, EnumGvntType::Christmas);
                      game.Press("play_btn");
                      game.Await<UIM3LevelDescription>();
                      game.Step(3);
                    }});
  add("bee_streak", "the honey bee's win streak, which runs for a week", 12);
  add("sheep_streak", "the sheep's journey, a win streak of two days", 27);
  add("short_sheep_streak", "the bee in sheep's clothing, a win streak of a week", 47);
  add("endless_streak", "the last win streak, which has no end", 60);
}

}  // namespace game

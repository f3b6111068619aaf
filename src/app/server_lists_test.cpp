// What the player is in the middle of outlasts one answer of the servers that lacks it, and ends when they have dropped
// it.
#include <gtest/gtest.h>

#include "competitions/derby/derby_hub.h"
#include "competitions/derby/windows/ui_race_intro_screen.h"
#include "competitions/derby/windows/ui_race_main_screen.h"
#include "competitions/regatta/regatta_hub.h"
#include "competitions/regatta/windows/ui_regatta.h"
#include "competitions/regatta/windows/ui_regatta_start_round.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "events/gvnt_hub.h"
#include "minievents/mesa_manager.h"
#include "minievents/minievents_test.h"
#include "records/minievents/mini_events.h"
#include "records/net/mesa_info.h"
#include "save/configs.h"
#include "testing/game/event_at_home.h"
#include "testing/game/played_tmnt.h"
#include "testing/gateway/derby_service.h"
#include "testing/gateway/live_events_service.h"
#include "testing/gateway/mini_events_service.h"
#include "testing/gateway/regatta_service.h"

namespace game {
namespace {

constexpr std::uint32_t WEEK = 7 * 86'400;

struct Contest {
  const char* name;
  GameState state;
  void (*announce)(PlayedGame&);
  void (*begin)(PlayedGame&);
  void (*drop)(PlayedGame&);
  bool (*goes_on)();
  bool is_race = false;
};

const Contest CONTESTS[] = {
    {"a live event",
     {.level = 50},
     [](PlayedGame& game) { game.gateway.Get<LiveEventsService>().Announce(EnumGvntType::SlaggersBirthday, WEEK); },
     [](PlayedGame& game) { MeetEvent(game, EnumGvntType::SlaggersBirthday); },
     [](PlayedGame& game) { game.gateway.Get<LiveEventsService>().events.clear(); },
     [] { return G::self->gvnt_hub->FindAllowed(EnumGvntType::SlaggersBirthday) != nullptr; }},
    {"a tournament",
     {.level = 50},
     [](PlayedGame& game) { PlayedTmnt::Announce(game, EnumTmntType::Individual); },
     [](PlayedGame& game) { game.WinLevel(); },
     [](PlayedGame& game) { game.gateway.Get<TournamentsService>().tournaments.clear(); },
     [] { return G::self->tmnt_hub->FindAllowed<TmntIndividual>() != nullptr; }},
    {"a regatta",
     {.level = 24},
     [](PlayedGame& game) { game.gateway.Get<RegattaService>().Hold(WEEK); },
     [](PlayedGame& game) {
       game.Await<UIRegattaStartRound>();
       game.Press("green_btn");
       game.Await<UIRegatta>();
     },
     [](PlayedGame& game) { game.gateway.Get<RegattaService>().regattas.clear(); },
     [] { return G::self->regatta_hub->FindActualInRound() != nullptr; },
     true},
    {"a derby",
     {.level = 26},
     [](PlayedGame& game) { game.gateway.Get<DerbyService>().Begin(WEEK, 9); },
     [](PlayedGame& game) {
       game.Await<UIRaceIntroScreenWinter22>();
       game.Press("start_btn");
       game.Await<UIRaceMainScreenWinter22>();
     },
     [](PlayedGame& game) { game.gateway.Get<DerbyService>().derbies.clear(); },
     [] {
       const Race* const race = G::self->derby_hub->FindActiveRace();
       return race && race->Info.derby_id == 1;  // whoever comes home may have joined the next one
     },
     true},
    {"a mini-event", TurnOf(EnumMesaType::Horoscope01Aries22),
     [](PlayedGame& game) {
       MesaInfo& entry = game.gateway.Get<MiniEventsService>().planned.emplace_back();
       entry.id = 7;
       entry.type = EnumMesaType::Horoscope01Aries22;
       entry.status = EnumMesaStatus::Active;
       entry.stime = game.gateway.now();
       entry.ftime = entry.stime + WEEK;
       game.update = [](Configs& configs) {
         configs.Get<ConfMesa>(std::uint32_t(EnumMesaType::Horoscope01Aries22)).duration_by_scheduler = true;
       };
     },
     [](PlayedGame& game) {
       game.ComeHome();
       game.Step(60);  // the servers are asked again
     },
     [](PlayedGame& game) { game.gateway.Get<MiniEventsService>().planned.clear(); },
     [] { return G::self->mesa_manager->FindById(std::uint32_t(EnumMesaType::Horoscope01Aries22))->IsActive(); }}};

void ExpectToEndAfter(std::uint32_t seconds, const Contest& contest, bool has_next) {
  SCOPED_TRACE(contest.name);
  GameState state = contest.state;
  state.knows_everything = state.with_server = true;
  state.before_start = contest.announce;
  PlayedGame game(std::move(state));
  contest.begin(game);
  game.ComeHome();
  contest.drop(game);
  if (has_next) contest.announce(game);
  for (const bool is_certain : {false, true}) {
    game.Step(70);  // until every feature has asked again
    game.ComeHome();
    EXPECT_EQ(contest.goes_on(), !is_certain);
    game.Restart(seconds);
  }
}

TEST(ServerLists, EndWhatTheyHaveDropped) {
  for (const Contest& contest : CONTESTS) ExpectToEndAfter(ServerList::CERTAIN_AFTER, contest, false);
}

// Who is in a race can't join the next one.
TEST(ServerLists, EndARaceSoonerWhenTheyHaveReplacedIt) {
  for (const Contest& contest : CONTESTS)
    if (contest.is_race) ExpectToEndAfter(ServerList::LIKELY_AFTER, contest, true);
}

}  // namespace
}  // namespace game

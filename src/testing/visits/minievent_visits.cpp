// Visits to mini-events.
#include <algorithm>
#include <string_view>

#include "match3/flow/level_sequence.h"
#include "match3/session/game_session.h"
#include "minievents/advent/mesa_advent.h"
#include "minievents/horoscope/mesa_horoscope.h"
#include "minievents/jigsaw/mesa_jigsaw.h"
#include "minievents/mesa_manager.h"
#include "minievents/sequence/mesa_base_m3_sequence.h"
#include "minievents/serial/mesa_serial.h"
#include "minievents/serial/ui_mesa_serial_rewards.h"
#include "records/events/kinds_enums.h"
#include "testing/game/played_game.h"
#include "testing/game/still_there.h"
#include "testing/visits/visits.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace minievent_visits {

// Wins this many levels.
using Wins = void (*)(MesaBase& mesa, int levels);

// One visit to a mini-event, as Go plays it. The strings are bare pointers and have to live as
// long as the Stop is used. Go does not read name and about.
struct Stop {
  const char* name;
  const char* about;
  EnumMesaType type;
  Wins win;
  // now must not be below seen, since Go wins the difference afterwards: 5 and 6 mean five wins
  // the player knows and one that is new.
  int seen, now;  // what the player has seen of it, and what there is to see
  const char* window;
  const char* next_window = nullptr;
  void (*open)(MesaBase& mesa) = [](MesaBase& mesa) { mesa.ui->ShowMainUI(); };
};

template <class Mesa>
void Track(MesaBase& mesa, int levels) {
  // One TrackVictory for each level, so 0 levels do nothing. The cast throws std::bad_cast if the
  // mini-event is not a Mesa.
  for (int i = 0; i < levels; ++i) dynamic_cast<Mesa&>(mesa).m3_gameplay->TrackVictory();
}
// Moves the level sequence on without recording victories. SetLevel takes an absolute level, so
// the wins are added to the current progress: at 1, one more level sets 2.
void Step(MesaBase& mesa, int levels) {
  LevelSequence& levels_of_it = dynamic_cast<MesaBaseM3Sequence&>(mesa).m3_gameplay->level_sequence();
  levels_of_it.SetLevel(mesa.gameplay->GetProgressCurrent() + levels);
}
void FollowStars(MesaBase& mesa, int levels) {
  dynamic_cast<MesaHoroscope&>(mesa).m3_gameplay->level_sequence().SetLevel(mesa.gameplay->GetProgressCurrent() +
                                                                            levels);
}
// Here levels is an amount of the advent's shop currency: 5 adds 5 to the inventory, and the level
// sequence is left alone.
void GetBalls(MesaBase& mesa, int levels) {
  mesa.hub.inventory.Add(dynamic_cast<MesaAdvent&>(mesa).m3_gameplay->GetShopCurrency(), levels);
}

// The HUD is closed before the confirmation and the callback opens it again, so the two calls
// belong together.
void Finish(MesaBase& mesa) {
  G::self->idle_mode->CloseHud();
  mesa.ui->ShowFinishConfirmation(true, [] { G::self->idle_mode->OpenIdleHud(); });
}
void LookIntoTheCase(MesaBase& mesa) {
  UIMesaSerialCumulativeRewards::Show(dynamic_cast<MesaSerial&>(mesa), {});
}
void PlayForTheStars(MesaBase& mesa) {
  G::self->idle_mode->PlayM3(dynamic_cast<MesaHoroscope&>(mesa).m3_gameplay->level_sequence());
}

// Rows with equal numbers have nothing new to show. In rows with a next window, now is one above
// seen, and that fresh win brings the second window. Names have to stay unique, because
// AddMiniEventVisits also finds rows by name and takes the first match.
const Stop STOPS[] = {
    {"jigsaw_half", "a jigsaw that is half done", EnumMesaType::Jigsaw, Track<MesaJigsaw>, 5, 5, "UIMesaJigsawPillow"},
    {"jigsaw_gift", "a gift for a part of the jigsaw", EnumMesaType::Jigsaw, Track<MesaJigsaw>, 5, 6,
     "UIMesaJigsawPillow", "UIMesaJigsawMilestonePillow"},
    {"rug", "the second picture of the rug", EnumMesaType::PersianRug22, Track<MesaJigsaw>, 12, 12,
     "UIMesaJigsawPersianRug"},
    {"bouquet", "the flowers of the bouquet", EnumMesaType::Bouquet22, Track<MesaJigsaw>, 16, 16,
     "UIMesaJigsawBouquet"},
    {"fireworks", "the palace's fireworks", EnumMesaType::Fireworks22, Track<MesaJigsaw>, 7, 7,
     "UIMesaJigsawFireworks"},
    {"lion", "the stone lion is whole again", EnumMesaType::Sculpture, Track<MesaJigsaw>, 10, 10,
     "UIMesaJigsawVictoryConfirmation", nullptr, Finish},
    {"horoscope", "the cards of the horoscope", EnumMesaType::Horoscope01Aries22, FollowStars, 3, 3, "UIMesaHoroscope"},
    {"one_try", "before a level that can be tried once", EnumMesaType::Horoscope01Aries22, FollowStars, 3, 3,
     "UIM3LevelDescriptionHoroscopeDisposable", nullptr, PlayForTheStars},
    {"train", "the train between two stations", EnumMesaType::Serial01TrainTravel23_A, Track<MesaSerial>, 5, 5,
     "UIMesaSerial"},
    {"foundling", "the foundling smiles again", EnumMesaType::FosterKid, Step, 3, 3, "UIMesaFosterKid"},
    {"nestling", "the nestling on its tree", EnumMesaType::Nestling21, Step, 2, 2, "UIMesaNestling"},
    {"foundling_gift", "a gift on the foundling's way", EnumMesaType::FosterKid, Step, 1, 2, "UIMesaFosterKid",
     "UIMesaFosterKidMilestone"},
    {"nestling_gift", "a gift in the nestling's tree", EnumMesaType::Nestling21, Step, 2, 3, "UIMesaNestling",
     "UIMesaNestlingMilestone"},
    {"train_case", "the suitcase at a station", EnumMesaType::Serial01TrainTravel23_A, Track<MesaSerial>, 3, 4,
     "UIMesaSerial", "UIMesaSerialApplyCumulativeRewards"},
    {"souvenirs", "what lies in the suitcase", EnumMesaType::Serial01TrainTravel23_A, Track<MesaSerial>, 3, 3,
     "UIMesaSerialCumulativeRewards", nullptr, LookIntoTheCase},
    {"calendar", "the winter calendar", EnumMesaType::Advent01Christmas23, GetBalls, 5, 5, "UIMesaAdvent"},
};

void Expect(PlayedGame& game, const char* window) {
  game.Require(game.WaitFor(window), std::string(window) + " does not come");
}

// The mini-event has been running for a while, and the player knows it.
void Go(PlayedGame& game, const Stop& stop) {
  game.ComeHome();
  MesaManager& manager = *G::self->mesa_manager;
  MesaBase& mesa = StillThere(manager.FindById(std::uint32_t(stop.type)));
  // The mini-event is started and marked as tutored before any win is counted, so the wins fall on
  // a running one whose tutorial is behind the player.
  mesa.Start(0);
  mesa.funnel.Track(EnumMesaFunnelEvent::Tutored);
  mesa.gameplay->Tick();
  stop.win(mesa, stop.seen);
  // Drops the UI events of the wins the player has seen. It has to stand between the two calls of
  // win: earlier it would leave those events to be shown, later it would also drop the news of the
  // fresh win.
  manager.ui_events.RemoveAllRelated(mesa);
  if (stop.now > stop.seen) stop.win(mesa, stop.now - stop.seen);
  stop.open(mesa);
  Expect(game, stop.window);
  // Nothing is pressed in between, so the second window has to follow the first by itself.
  if (stop.next_window) Expect(game, stop.next_window);
}

}  // namespace minievent_visits

// Shows a jigsaw, given by its id, as half done, in the window that its own UI names. The id has
// to belong to a MesaJigsaw, or the cast in Track throws.
void ShowHalfOfJigsaw(PlayedGame& game, std::uint32_t id) {
  game.ComeHome();
  const MesaBase& jigsaw = StillThere(G::self->mesa_manager->FindById(id));
  // Kept in a local string, since the Stop below holds just a pointer into it until Go returns.
  const std::string window(jigsaw.ui->GetMainUIType()->Name());
  // Integer division rounds down, so a maximum of 9 gives 4. Seen and now are both set to it, so
  // there is no fresh win.
  const int half = jigsaw.gameplay->GetProgressMax() / 2;
  minievent_visits::Go(game, {.type = EnumMesaType(id),
                              .win = minievent_visits::Track<MesaJigsaw>,
                              .seen = half,
                              .now = half,
                              .window = window.c_str()});
}

void AddMiniEventVisits(Visits& visits) {
  visits.push_back({.name = "jigsaw",
                    .about = "the jigsaw begins",
                    .level = 15,
                    .has_mini_events = true,
                    .lead = [](PlayedGame& game) { minievent_visits::Expect(game, "UIMesaJigsawPillow"); }});
  // The leads hold a reference to the row and not a copy, which works because STOPS has static
  // storage and outlives them.
  for (const minievent_visits::Stop& stop : minievent_visits::STOPS)
    visits.push_back({.name = stop.name,
                      .about = stop.about,
                      .level = 15,
                      .knows_everything = true,
                      .lead = [&stop](PlayedGame& game) { minievent_visits::Go(game, stop); }});
  // Lets a visit build on a row of STOPS. The name has to be there: find would otherwise return
  // the end, which must not be dereferenced. The string_view makes the comparison go by content
  // and not by pointer.
  const auto go = [](PlayedGame& game, std::string_view name) {
    using minievent_visits::STOPS, minievent_visits::Stop;
    minievent_visits::Go(game, *std::ranges::find(STOPS, name, &Stop::name));
  };
  visits.push_back({.name = "one_try_gifts",
                    .about = "what a level that can be tried once brings",
                    .level = 15,
                    .knows_everything = true,
                    .lead = [go](PlayedGame& game) {
                      go(game, "one_try");
                      game.EnterLevel();
                      game.Step(1.5f);
                    }});
  visits.push_back({.name = "horoscope_hint",
                    .about = "what it takes to win the horoscope's avatar",
                    .level = 15,
                    .knows_everything = true,
                    .lead = [go](PlayedGame& game) {
                      go(game, "horoscope");
                      game.Press("avatar/plate");
                    }});
  visits.push_back({.name = "calendar_rules",
                    .about = "where the calendar's baubles come from",
                    .level = 15,
                    .knows_everything = true,
                    .lead = [go](PlayedGame& game) {
                      go(game, "calendar");
                      game.Press("help_btn");
                      minievent_visits::Expect(game, "UIMesaAdventGuide");
                    }});
  visits.push_back({.name = "horoscope_missed",
                    .about = "the horoscope's avatar can't be won any more",
                    .level = 15,
                    .knows_everything = true,
                    .lead = [go](PlayedGame& game) {
                      go(game, "horoscope");
                      auto& mesa = *G::self->mesa_manager->Get<MesaHoroscope>();
                      // Runs while the horoscope's window is open and goes one level beyond the
                      // row's 3, so the sequence moves to 4 if the progress stands at 3.
                      minievent_visits::FollowStars(mesa, 1);  // without the win
                      game.Step(6);
                      game.Press("avatar/plate");
                    }});
}

}  // namespace game

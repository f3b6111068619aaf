// Visits to the derby.
#include "common/l.h"
#include "common/platform.h"
#include "competitions/derby/derby_hub.h"
#include "competitions/derby/windows/ui_race_chest_congrats.h"
#include "competitions/derby/windows/ui_race_intro_screen.h"
#include "competitions/derby/windows/ui_race_main_screen.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "progression/inventory/limits.h"
#include "save/configs.h"
#include "testing/game/played_game.h"
#include "testing/game/still_there.h"
#include "testing/gateway/derby_service.h"
#include "testing/visits/visits.h"
#include "ui/dialogs/ui_tutorial_bubble.h"

namespace game {
namespace {

using Steps = std::function<void(PlayedGame&)>;

// The frame that the derby's visits share. The derby begins on the server in before_start, ahead
// of the game, so that the game finds it there from its first request on.
GameState WithDerby(std::string name, std::string about, Steps lead) {
  return {.name = std::move(name),
          .about = std::move(about),
          .level = 26,
          .knows_everything = true,
          .with_server = true,
          .before_start = [](PlayedGame& game) { game.gateway.Get<DerbyService>().Begin(2 * game.DAY, 8); },
          .lead = std::move(lead)};
}

// Join, PassGuide, Return and Watch build on each other in this order, each beginning with the one
// before. A lead therefore calls just one of them: Watch(game, 8) joins, passes the guide, wins 8
// levels, restarts and opens the race.
void Join(PlayedGame& game) {
  game.Await<UIRaceIntroScreenWinter22>();
  game.Press("start_btn");
  game.Await<UIRaceMainScreenWinter22>();
}

void PassGuide(PlayedGame& game) {
  Join(game);
  game.Press("continue_btn");
  game.Step(2);
}

// Five hours later the player has won some levels, too.
void Return(PlayedGame& game, int levels) {
  PassGuide(game);
  game.Press("close_btn");
  // No level is played: the active race is told directly that one is finished, once for each. This
  // comes before the restart, so the five hours pass with these levels won.
  for (; levels > 0; --levels) StillThere(G::self->derby_hub->FindActive()).OnM3Finish();
  game.Restart(5 * game.HOUR);
  // The race's screen may open by itself after the restart. It is then left open, and Watch
  // presses race_btn only if it isn't there.
  game.ComeHomeUnless([] { return UI::Exists<UIRaceMainScreenWinter22>(); });
}

void Watch(PlayedGame& game, int levels) {
  Return(game, levels);
  if (!UI::Exists<UIRaceMainScreenWinter22>()) game.Press("race_btn");
  game.Await<UIRaceMainScreenWinter22>();
}

// Starts from the house, where play_btn is in reach, so callers first close or leave the race's
// windows.
void OpenLevel(PlayedGame& game) {
  game.Press("play_btn");
  game.Await<UIM3LevelDescription>();
  game.Step(2);
}

}  // namespace

void AddDerbyVisits(Visits& visits) {
  const auto add = [&](const char* name, const char* about, Steps lead) {
    visits.push_back(WithDerby(name, about, std::move(lead)));
  };
  add("derby", "a derby begins", [](PlayedGame& game) { game.Await<UIRaceIntroScreenWinter22>(); });
  add("derby_guide", "how a race goes", Join);
  add("derby_start", "a race that has just begun", PassGuide);
  add("derby_race", "a race in which all have won some levels", [](PlayedGame& game) {
    Watch(game, 5);
    game.Step(5);
  });
  // Eight won levels bring the player through, where derby_race stops at five.
  add("derby_victory", "the player is through", [](PlayedGame& game) {
    Watch(game, 8);
    game.Step(6);
  });
  add("derby_reward", "what the winner gets", [](PlayedGame& game) {
    Watch(game, 8);
    game.Step(6);
    game.Press("claim");
    game.Step(4);
  });
  // The network goes away only after Return, which needs the server for joining. From then on
  // race_btn brings a bubble instead of the race's screen.
  add("derby_offline", "a race without a network", [](PlayedGame& game) {
    Return(game, 5);
    game.ComeHome();
    game.Set(Platform::reachability, [] { return Platform::Reachability::NotReachable; });
    game.Press("race_btn");
    game.Await<UITutorialBubble>();
  });
  // The race is offered but not joined: the intro is closed again, and the level's window then
  // shows the way in. In derby_card_race the player has joined, so the same window shows the race
  // itself.
  add("derby_card", "the way into a race, before a level", [](PlayedGame& game) {
    game.Await<UIRaceIntroScreenWinter22>();
    G::self->derby_hub->UpdateParticipantScore({.race_id = 1, .participant_id = 1});  // not the player's first race
    game.Press("close_btn");
    OpenLevel(game);
  });
  add("derby_card_race", "the race, before a level", [](PlayedGame& game) {
    Return(game, 5);
    game.ComeHome();
    OpenLevel(game);
  });
  add("derby_icon", "the derby's icon in the house", [](PlayedGame& game) {
    Return(game, 5);
    game.ComeHome();
  });
  // Opens the window directly with rewards made up here, 500 of MONEY and 2 rainbow boosters, so
  // that no race has to be won for it.
  add("derby_chest", "the rewards of a race", [](PlayedGame& game) {
    game.ComeHome();
    UIRaceChestCongrats::Open(L::T("Ваша награда!"),
                              {IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), 500),
                               IInventory::MakeItem(Configs::ID("@m3/boosters/rainbow"), 2)},
                              {});
    game.Step(3);
  });
}

}  // namespace game

// Visits to the regatta, whose servers are the tests' own.
#include "competitions/regatta/regatta_hub.h"
#include "competitions/regatta/windows/ui_regatta.h"
#include "competitions/regatta/windows/ui_regatta_guide.h"
#include "competitions/regatta/windows/ui_regatta_start_round.h"
#include "testing/game/played_game.h"
#include "testing/gateway/regatta_service.h"
#include "testing/visits/visits.h"

namespace game {
namespace {

// As after so many levels won in a round of the first stage, and half an hour.
void JoinRound(PlayedGame& game, int levels_won) {
  game.Await<UIRegattaStartRound>();
  game.Press("green_btn");
  game.Await<UIRegatta>();
  game.Step(6);
  if (levels_won == 0) return;
  game.ComeHome();
  for (int i = 0; i < levels_won; ++i) game.WinLevel();
  game.ComeHome();
  game.MoveCalendar(game.HOUR / 2);
}

void ShowRace(PlayedGame& game) {
  JoinRound(game, 2);
  game.Press("royal_regatta_btn");
  game.Await<UIRegatta>();
  game.Step(8);
}

}  // namespace

void AddRegattaVisits(Visits& visits) {
  const auto add = [&](const char* name, const char* about, std::function<void(PlayedGame&)> lead) {
    visits.push_back(
        {.name = name,
         .about = about,
         .level = 24,
         .knows_everything = true,
         .with_server = true,
         .before_start = [](PlayedGame& game) { game.gateway.Get<RegattaService>().Hold(2 * PlayedGame::DAY); },
         .lead = std::move(lead)});
  };
  add("regatta_welcome", "the first stage of a regatta begins",
      [](PlayedGame& game) { game.Await<UIRegattaStartRound>(); });
  add("regatta", "the race after two levels", ShowRace);
  add("regatta_guide", "what the regatta is about", [](PlayedGame& game) {
    JoinRound(game, 0);
    game.Press("help_btn");
    game.Await<UIRegattaGuide>();
    game.Step(2);
  });
  add("regatta_icon", "the regatta's icon, with the player's place", [](PlayedGame& game) { JoinRound(game, 1); });
}

}  // namespace game

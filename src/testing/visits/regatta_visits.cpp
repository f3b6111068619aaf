// Visits to the regatta, whose servers are the tests' own.
#include "common/object_tree.h"
#include "common/platform.h"
#include "competitions/regatta/regatta_hub.h"
#include "competitions/regatta/windows/ui_regatta.h"
#include "competitions/regatta/windows/ui_regatta_guide.h"
#include "competitions/regatta/windows/ui_regatta_start_round.h"
#include "competitions/tournaments/windows/ui_tmnt_reward_congrats.h"
#include "match3/mode/result/ui_m3_quit.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/view/ui_m3.h"
#include "testing/game/played_game.h"
#include "testing/game/still_there.h"
#include "testing/gateway/regatta_service.h"
#include "testing/visits/visits.h"
#include "ui/dialogs/ui_tutorial_bubble.h"

namespace game {
namespace {

// JoinRound begins a round of the first stage, wins so many levels and lets half an hour pass.
void JoinRound(PlayedGame& game, int levels_won) {
  game.Await<UIRegattaStartRound>();
  game.Press("green_btn");
  game.Await<UIRegatta>();
  game.Step(6);
  if (levels_won == 0) return;
  game.ComeHome();
  for (int i = 0; i < levels_won; ++i) game.WinLevel();
  game.MoveCalendar(game.HOUR / 2);
  game.Step(20);
  game.ComeHome();
}

void ShowRace(PlayedGame& game) {
  JoinRound(game, 2);
  game.Press("royal_regatta_btn");
  game.Await<UIRegatta>();
  game.Step(8);
}

// ShowVictory wins a third level while the others are slower.
void ShowVictory(PlayedGame& game) {
  JoinRound(game, 2);
  game.OpenLevel();
  game.WinOnBoard();
  game.Press("continue_btn");
  game.Await<UIRegatta>();
  game.Step(6);
}

void GiveUp(PlayedGame& game) {
  JoinRound(game, 2);
  game.OpenLevel();
  game.MakeMove();
  game.Step(3);
  UIM3::active->UserGiveUp();
  game.Await<UIM3Quit>();
  for (int i = 0; i < 2 && !FindRecursive(StillThere(UI::Find<UIM3Quit>()).Owner(), "failed_bubble_royal_regatta");
       ++i) {
    game.Press("btn2");
    game.Step(2);
  }
}

void ShowOffline(PlayedGame& game) {
  JoinRound(game, 2);
  game.Set(Platform::reachability, [] { return Platform::Reachability::NotReachable; });
  UIRegattaBase::OpenFromIdleMode(StillThere(G::self->regatta_hub->FindAllowed()));
  game.Await<UITutorialBubble>();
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
  add("regatta_prize", "what there is to win in the race", [](PlayedGame& game) {
    ShowRace(game);
    game.Press("gifts_btn");
    game.Step(1);
  });
  add("regatta_final", "the race of the last stage", [](PlayedGame& game) {
    DataRegatta player = StillThere(G::self->regatta_hub->FindAllowed()).Data();
    player.stage_id = 3;
    G::self->regatta_hub->ChangePersonal(player);
    game.Restart();
    ShowRace(game);
  });
  add("regatta_guide", "what the regatta is about", [](PlayedGame& game) {
    JoinRound(game, 0);
    game.Press("help_btn");
    game.Await<UIRegattaGuide>();
    game.Step(2);
  });
  add("regatta_victory", "the player has won the first stage", ShowVictory);
  add("regatta_reward", "what the winner of a stage gets", [](PlayedGame& game) {
    ShowVictory(game);
    game.Press("claim_btn");
    game.Await<UITmntRewardCongrats>();
    game.Step(3);
    game.Tap({600, 300});
    game.Step(3);
  });
  add("regatta_card", "into the regatta from the window before a level", [](PlayedGame& game) {
    game.ComeHome();
    game.Press("play_btn");
    game.Await<UIM3LevelDescription>();
  });
  add("regatta_card_race", "how the race stands, in the window before a level", [](PlayedGame& game) {
    JoinRound(game, 2);
    game.Press("play_btn");
    game.Await<UIM3LevelDescription>();
  });
  add("regatta_at_stake", "who gives a level up is warned", GiveUp);
  add("regatta_offline", "the race without a network", ShowOffline);
  add("regatta_icon", "the regatta's icon, with the player's place", [](PlayedGame& game) { JoinRound(game, 1); });
}

}  // namespace game

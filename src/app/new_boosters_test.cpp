#include "match3/mode/new_boosters.h"

#include <gtest/gtest.h>

#include "match3/flow/level_sequence_manager.h"
#include "match3/view/panels/ui_booster_presentation.h"
#include "records/match3/rules.h"
#include "save/configs.h"
#include "testing/game/played_game.h"
#include "ui/dialogs/ui_tutorial_bubble.h"

namespace game {
namespace {

const M3ConfBooster& BoosterNamed(const char* name) {
  return G::self->conf->Get<M3ConfBooster>(name);
}

TEST(NewBoosters, ArePresentedOnceWhereTheyAreUsed) {
  PlayedGame game({.level = 2});
  const auto hear_of_it = [&game] {
    game.MakeMove();
    game.StepUntil([] { return !UI::Exists<UITutorialBubble>(UI::Any); }, 5);  // the move ends the level's own lesson
    game.Await<UITutorialBubble>();
  };
  EXPECT_EQ(FindNewBooster(M3BoosterUseType::Instant), nullptr);
  game.WinLevel();
  game.OpenLevel();
  EXPECT_EQ(FindNewBooster(M3BoosterUseType::Instant), &BoosterNamed("@m3/boosters/hammer"));
  hear_of_it();
  game.Restart();
  game.OpenLevel();
  EXPECT_TRUE(FindNewBooster(M3BoosterUseType::Instant)) << "who has left the level is told again";
  hear_of_it();
  game.Step(8);
  EXPECT_TRUE(UI::Exists<UITutorialBubble>()) << "who looks away can still read it";
  game.MakeMove();
  EXPECT_TRUE(game.StepUntil([] { return !UI::Exists<UITutorialBubble>(); }, 5)) << "nothing stops the play";
  EXPECT_FALSE(FindNewBooster(M3BoosterUseType::Instant));

  game.WinOpenLevel();
  EXPECT_EQ(FindNewBooster(M3BoosterUseType::Starting), &BoosterNamed("@m3/boosters/rocket"));
  game.Await<UIBoosterPresentation>();
  game.Restart();
  EXPECT_EQ(FindNewBooster(M3BoosterUseType::Starting), nullptr);
}

TEST(NewBoosters, AreOnlyThoseThatAReleaseHasBroughtSinceTheOlderGame) {
  PlayedGame game({.level = 30});
  EXPECT_EQ(FindNewBooster(M3BoosterUseType::Instant), nullptr);
  EXPECT_EQ(FindNewBooster(M3BoosterUseType::Starting), nullptr);
  game.update = [](Configs& configs) {
    configs.Get<M3ConfRules>("@m3/rules").start_boosters.back() = Configs::ID("@m3/boosters/bonus_moves");
  };
  game.Restart();
  EXPECT_EQ(FindNewBooster(M3BoosterUseType::Starting), &BoosterNamed("@m3/boosters/bonus_moves"));
}

}  // namespace
}  // namespace game

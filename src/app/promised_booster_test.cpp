#include "match3/mode/promised_booster.h"

#include <gtest/gtest.h>

#include "match3/view/panels/ui_booster_presentation.h"
#include "save/configs.h"
#include "testing/game/played_game.h"

namespace game {
namespace {

TEST(PromisedBooster, IsGrantedOnceAndOnlyOnItsTerms) {
  PlayedGame game({.level = 13, .knows_everything = true});
  const auto& hammer = G::self->conf->Get<M3ConfBooster>("@m3/boosters/hammer");
  const auto hammers = [&] { return game.inventory().GetTotalAmount(hammer.id); };
  game.WinLevel();  // with it come the boosters that the player has unlocked
  const std::int64_t before = hammers();

  PromiseBooster(game.mode(), {&hammer, 20, true, true});
  PromiseBooster(game.mode(), {&hammer, 1, false, true});
  game.LoseLevel();
  EXPECT_EQ(hammers(), before + 1);

  PromiseBooster(game.mode(), {&hammer, 3, true, false});
  game.WinLevel();
  EXPECT_EQ(hammers(), before + 4);
  game.Await<UIBoosterPresentation>();
}

TEST(PromisedBooster, IsForgottenWhenTheGameBeginsAnew) {
  PlayedGame game({.level = 13, .knows_everything = true});
  const auto& glove = G::self->conf->Get<M3ConfBooster>("@m3/boosters/glove");
  game.ComeHome();
  PromiseBooster(game.mode(), {&glove, 20, false, true});
  game.root().RestartGame();
  ASSERT_TRUE(game.ReachTitleScreen());
  game.Press(RunningGame::PLAY);
  game.LoseLevel();
  EXPECT_LT(game.inventory().GetTotalAmount(glove.id), 20);
}

}  // namespace
}  // namespace game

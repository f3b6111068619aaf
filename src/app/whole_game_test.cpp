// These evenings run with every feature at once, for a player who has come far.
#include <gtest/gtest.h>

#include "testing/game/played_game.h"
#include "testing/game/with_everything.h"

namespace game {
namespace {

class WholeGame : public testing::TestWithParam<int> {};

TEST_P(WholeGame, GoesOnFromLevelToLevelAndFromDayToDay) {
  PlayedGame game(WithEverything(GetParam()));
  for (int evening = 0; evening < 2; ++evening) {
    game.ComeHome();
    game.WinLevel();
    game.ComeHome();
    game.LoseLevel();
    game.ComeHome();
    game.WinLevel();
    game.Restart(game.DAY);
  }
  game.ComeHome();
  EXPECT_GT(game.level(), GetParam() + 2);
}

INSTANTIATE_TEST_SUITE_P(From, WholeGame, testing::Values(11, 21, 26, 40));

}  // namespace
}  // namespace game

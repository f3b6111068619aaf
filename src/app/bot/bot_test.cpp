/*
 * Plays a whole bot run in a running game: the command starts the win_level script, which must win
 * level 1 and leave the player at level 2.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/bot/ext_bot.h"
#include "engine/device/files.h"
#include "match3/flow/level_sequence_manager.h"
#include "testing/game/running_game.h"

namespace game {
namespace {

TEST(SampleBot, PlaysANewGameThroughItsFirstLevel) {
  RunningGame game;
  game.Set(Settings::EXT_BOT_CMD, "@bot/win_level");
  game.Set(ExtBot::QuitAppOnComplete, false);
  ASSERT_TRUE(game.StepUntil([] { return ExtBot::ActiveCmd.has_value(); }, 60));
  // A finished run or a fatal stop ends this wait early; the checks below tell them apart.
  game.StepUntil([&] { return !ExtBot::ActiveCmd || game.root().fatal_stop; }, 600);

  EXPECT_FALSE(ExtBot::HasFailed());
  EXPECT_THAT(ReadFile(ExtBot::StatusFile()).value_or(""), testing::HasSubstr("Won level 1"));
  EXPECT_EQ(game.root().m3_levels->GetCurrentLevelNumber(), 2u);
}

}  // namespace
}  // namespace game

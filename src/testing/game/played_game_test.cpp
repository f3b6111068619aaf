/*
 * Tests the rig itself, each time through a PlayedGame: what is kept over a kill and a restart,
 * the calendar, errors in the log, and the gateway's mishaps.
 */
#include "testing/game/played_game.h"

#include <gtest/gtest-spi.h>
#include <gtest/gtest.h>

#include "core/log.h"
#include "records/net/save_calls.h"

namespace game {
namespace {

TEST(Rig, KeepsOfAKilledGameOnlyWhatWasSaved) {
  PlayedGame game({.level = 3, .stock = {{EnumStock::M3_BOOSTER_HAMMER, 5}}});
  game.WinLevel();
  game.ComeHome();
  // Added after coming home and not saved before the kill, so 5 remain; the restart below quits in
  // the ordinary way and keeps all 6.
  game.inventory().Add(EnumStock::M3_BOOSTER_HAMMER, 1);
  game.Kill();
  EXPECT_EQ(game.level(), 4);
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_HAMMER), 5);

  game.inventory().Add(EnumStock::M3_BOOSTER_HAMMER, 1);
  game.Restart();
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_HAMMER), 6);
}

TEST(Rig, MovesTheGamesCalendar) {
  PlayedGame game({.level = 3});
  const std::int64_t lives = game.Has(EnumStock::M3_LIFE);
  game.LoseLevel();
  EXPECT_EQ(game.Has(EnumStock::M3_LIFE), lives - 1);
  game.Restart(game.DAY);
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::M3_LIFE), lives);

  // One day forward and two back leave the game a day before FIRST_DAY; the ten minutes allow for
  // the time played.
  game.MoveCalendar(-2 * game.DAY);
  game.Step();
  EXPECT_NEAR(G::GetTimeStamp(), game.FIRST_DAY - game.DAY, 10 * game.MINUTE);
}

TEST(Rig, FailsOnErrorsThatWereNotExpected) {
  const auto play = [] {
    PlayedGame game;
    game.ExpectError("foreseen");
    Log::Error("foreseen");
    Log::Error("out of the blue");
  };
  // The macro wants exactly one failure, so "foreseen" must not add another. It comes from the
  // destructor, hence the game lives inside play.
  EXPECT_NONFATAL_FAILURE(play(), "out of the blue");
}

TEST(Rig, HasAGatewayThatMisbehavesOnRequest) {
  // A lost reply fails for the caller although the request was handled.
  const struct {
    const char* name;
    Mishap mishap;
    bool succeeds;
    std::size_t handled;
  } cases[] = {{"late", Mishap::Late(1), true, 1},
               {"too late", Mishap::Late(60), false, 1},
               {"lost request", Mishap::LostRequest(), false, 0},
               {"lost reply", Mishap::LostReply(), false, 1},
               {"refused", Mishap::Refused(), false, 0},
               {"repeated", Mishap::Repeated(), true, 2}};
  PlayedGame game("online");
  game.ComeHome();
  for (const auto& each : cases) {
    SCOPED_TRACE(each.name);
    // Earlier cases have left calls of this kind, so only the difference counts.
    const std::size_t before = game.gateway.Received<RPC_CHECK_SAVE_CONFLICT>().size();
    game.gateway.Next<RPC_CHECK_SAVE_CONFLICT>(each.mishap);
    RPC_CHECK_SAVE_CONFLICT call;
    const Task<bool> calling = game.root().server_api->Call(call);
    ASSERT_TRUE(game.StepUntil([&] { return calling.IsDone(); }, 20));
    EXPECT_EQ(!call.isFailed(), each.succeeds);
    EXPECT_EQ(game.gateway.Received<RPC_CHECK_SAVE_CONFLICT>().size() - before, each.handled);
  }
}

}  // namespace
}  // namespace game

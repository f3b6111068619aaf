/*
 * Checks the blackboard against real boards started from short drawings. Targets, ring settings
 * and portal passages are put in directly, then the board is made to deal damage or begin a turn,
 * and the blackboard must have followed through its subscriptions.
 */
#include "match3/sim/board/blackboard.h"

#include <gtest/gtest.h>

#include "testing/board/drawn_board.h"

namespace game {
namespace {

M3ConfLevelSpecifics Record(std::initializer_list<std::int32_t> sparams) {
  M3ConfLevelSpecifics s;
  s.sparams = sparams;
  return s;
}

TEST(Blackboard, ForgetsTargetsThatWereHitAndEverythingAtTheEnd) {
  DrawnBoard board("r g b");
  M3Sim& m3 = board.Start();
  M3Blackboard blackboard(m3);
  blackboard.SetDefaultRocketTargets(Record({0, 0, 1, 0}));
  // The lone 1 at the end makes no pair, so this adds just {2, 0} to the two targets already
  // there.
  blackboard.SetDefaultRocketTargets(Record({2, 0, 1}));
  m3.DoDamage(board.At({1, 0}), M3DamageType::MATCH, 0);
  EXPECT_EQ(blackboard.GetDefaultRocketTargets(), (M3PosList{{0, 0}, {2, 0}}));

  blackboard.SetDefaultFoamTarget({1, 1});
  blackboard.ConcurrentlyAnimatedBoostersAdd(7);
  blackboard.Destroy();
  EXPECT_TRUE(blackboard.GetDefaultRocketTargets().empty());
  EXPECT_TRUE(blackboard.GetDefaultFoamTarget().is_none());
  EXPECT_EQ(blackboard.ConcurrentlyAnimatedBoostersGetTotalCount(), 1);
  // Checked while the blackboard still exists, so it is Destroy that must have left the event, not
  // the destructor.
  EXPECT_FALSE(m3.OnDamage.HasListeners());
}

TEST(Blackboard, RingsInBoxesAreFreeWhereTheLevelSaysNothing) {
  DrawnBoard board("r");
  M3Blackboard blackboard(board.Start());
  blackboard.SetRandomRingInBox(Record({0, 0, 1, 4}));
  // The 2 in the third place is not 1, so zone 1 is forbidden and reports -1 in spite of its
  // amount of 4. Zone 2 has no record and gets the default.
  blackboard.SetRandomRingInBox(Record({0, 1, 2, 4}));
  const struct {
    int zone;
    bool can;
    int amount;
  } cases[] = {{0, true, 4}, {1, false, -1}, {2, true, 0}};
  for (const auto& c : cases) {
    EXPECT_EQ(blackboard.CanSetRandomRingInBox(0, c.zone), c.can) << c.zone;
    EXPECT_EQ(blackboard.GetAmountRandomRingInBox(0, c.zone), c.amount) << c.zone;
  }
}

TEST(Blackboard, CountsPassagesThroughPortalsTurnByTurn) {
  DrawnBoard board("r");
  M3Sim& m3 = board.Start();
  M3Blackboard blackboard(m3);
  M3Portal& portal = *m3.assets->NewPortal(KindOf(M3Portals::exit));
  M3Chip& chip = *board.At({0, 0});
  blackboard.SavePassageThroughPortal(portal, chip);
  // One saved passage is not a repetition yet; the second one makes it so.
  EXPECT_FALSE(blackboard.IsRepeatedPassageThroughPortal(portal, chip));
  blackboard.SavePassageThroughPortal(portal, chip);
  EXPECT_TRUE(blackboard.IsRepeatedPassageThroughPortal(portal, chip));
  // This begins a new turn, whose event clears the history.
  m3.CheckUserTurn();
  EXPECT_FALSE(blackboard.IsRepeatedPassageThroughPortal(portal, chip));
}

}  // namespace
}  // namespace game

/*
 * Checks the shared helpers on small inputs whose answers can be worked out by hand. Board
 * questions run on a DrawnBoard, where each letter stands for a chip and each line for a row, and
 * which is started before its field is read. Level questions run on records filled in directly,
 * without a board. Where a list is expected, its order is part of the check.
 */
#include "match3/sim/extensions.h"

#include <gmock/gmock.h>

#include "engine/base/log.h"
#include "testing/board/drawn_board.h"

namespace game {
namespace {

using testing::ElementsAre;

// The first case is a diagonal: from (2, 2) to (3, 1) both coordinates differ, and the row
// decides.
TEST(M3Extensions, LooksAtRowsBeforeColumns) {
  const struct {
    M3Pos to;
    M3HintDirection dir;
  } cases[] = {{{3, 1}, M3HintDirection::TOP},
               {{1, 3}, M3HintDirection::BOTTOM},
               {{3, 2}, M3HintDirection::RIGHT},
               {{2, 2}, M3HintDirection::SELF}};
  for (const auto& [to, dir] : cases) EXPECT_EQ(M3Extensions::ToM3HintDirection({2, 2}, to), dir) << to.ToString();
}

TEST(M3Extensions, ListsTheNeighboursOfABombAndTheirs) {
  DrawnBoard board("r g\n b y");
  board.Start();
  std::vector<std::string> seen;
  for (const M3Chip* chip : M3Extensions::GetBombNeighbours(*board.At({0, 0}), board.m3->field->cells))
    seen.push_back(KindName(chip->type()));
  // From red the cell below comes first: blue's neighbours red and yellow, then blue itself. The
  // cell to the right adds only green, as its neighbours yellow and red are already listed.
  EXPECT_THAT(seen, ElementsAre("red", "yellow", "blue", "green"));
}

TEST(M3Extensions, AsksABarrierToCoverAllOfARectangle) {
  M3ConfBarrier conf;
  M3Barrier barrier(conf);
  barrier.width = barrier.height = 2;
  // Nothing is collected yet, so a required number of 1 keeps the barrier closed.
  barrier.goal.emplace().required_num = 1;
  EXPECT_TRUE(M3Extensions::IsOverlapWithBarrier({&barrier}, M3Rect({0, 1}, 2, 1)));
  // The barrier covers x 0 to 1, and this rectangle ends at x 2, so it sticks out.
  EXPECT_FALSE(M3Extensions::IsOverlapWithBarrier({&barrier}, M3Rect({1, 1}, 2, 1)));
  barrier.goal->force_complete = true;
  EXPECT_FALSE(M3Extensions::IsOverlapWithBarrier({&barrier}, M3Rect({0, 1}, 2, 1)));
}

TEST(M3Extensions, FindsAPlainChipBeforeAnyOther) {
  DrawnBoard board("H K r X");
  M3Sim& m3 = board.Start();
  m3.DeclareBomb(KindOf(M3Chips::hbomb), [](const M3Action&) {});
  M3Pos pos;
  EXPECT_TRUE(M3Extensions::FindRandomRegularChipPos(m3, *m3.rand, {}, pos));
  EXPECT_EQ(pos, M3Pos(2, 0));
  // With red ignored not even a fallback is left: no other chip on this board passes the filters.
  EXPECT_FALSE(M3Extensions::FindRandomRegularChipPos(m3, *m3.rand, {KindOf(M3Chips::red)}, pos));
}

TEST(M3Extensions, RocketsSkipMarkedAndLockedCells) {
  DrawnBoard board("r g b y");
  M3Sim& m3 = board.Start();
  // Of the four cells, (1, 0) is marked and (2, 0) gets locked by a curtain, which leaves x 0 and
  // 3.
  m3.field->cells.At({1, 0})->AddMark(3);
  M3ConfCurtain conf;
  M3Curtain curtain(conf);
  m3.field->cells.At({2, 0})->curtain = &curtain;
  // The rectangle is larger than the drawn row, so the iterator must also stop at the board's end.
  M3GridIteratorForRocket it(m3.field->cells, 0, 0, 9, 9);
  EXPECT_TRUE(it.Next() && it.item->pos == M3Pos(0, 0));
  EXPECT_TRUE(it.Next() && it.item->pos == M3Pos(3, 0));
  EXPECT_FALSE(it.Next());
}

TEST(M3Extensions, SumsTheGoalsOfALevel) {
  M3ConfLevel level;
  level.fields.resize(2);
  for (M3ConfLevelField& field : level.fields) {
    field.zones.resize(1);
    field.goals.resize(1);
    field.goals[0].id = 5;
    field.goals[0].amount = 2;
    // Copied before the type changes, so the zone's goal differs from the field's in type alone
    // and must get its own sum.
    field.zones[0].goals = field.goals;
    field.zones[0].goals[0].type = M3GoalType::COLLECT;
  }
  const std::vector<M3ConfLevelGoal> sum = M3Extensions::GetGoals(level);
  // Four goals fall into two sums, each 2 + 2 = 4.
  ASSERT_EQ(sum.size(), 2u);
  EXPECT_EQ(sum[0].amount, 4);
  EXPECT_EQ(sum[1].type, M3GoalType::COLLECT);
}

TEST(M3Extensions, KnowsTheMechanicsOfALevel) {
  M3ConfLevel level;
  level.fields.resize(1);
  M3ConfLevelWall wall;
  wall.type = M3Walls::armored;
  level.fields[0].walls = {wall};
  M3ConfLevelCell cell;
  cell.chip_layer1 = M3ChipsLayered::ice;
  cell.chip = M3Chips::icebomb2_red;
  cell.gravity = M3Dir::UP;
  std::vector<M3Mechanics> used;
  std::vector<std::string> errors;
  const Subscription log = ListenToLog([&errors](const LogEvent& event) { errors.push_back(event.text); });
  // Leaves none out because asking for it logs an error, which the end of the test checks on its
  // own.
  for (M3Mechanics mech : M3Extensions::all_m3_mechanics())
    if (mech != M3Mechanics::none && M3Extensions::CheckMechanic(level, &cell, mech)) used.push_back(mech);
  EXPECT_THAT(used, ElementsAre(M3Mechanics::ice, M3Mechanics::gravity, M3Mechanics::walls, M3Mechanics::armored_wall,
                                M3Mechanics::icebomb));
  // Without a cell, mechanics of the whole level are still found, those of a cell are not.
  EXPECT_TRUE(M3Extensions::CheckMechanic(level, nullptr, M3Mechanics::walls));
  EXPECT_FALSE(M3Extensions::CheckMechanic(level, nullptr, M3Mechanics::ice));
  EXPECT_TRUE(errors.empty());
  EXPECT_TRUE(M3Extensions::CheckMechanic(level, &cell, M3Mechanics::none));
  EXPECT_THAT(errors, ElementsAre("unknown m3 mechanics none"));
}

}  // namespace
}  // namespace game

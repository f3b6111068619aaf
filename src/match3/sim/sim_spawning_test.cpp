/*
 * Puts chips, carpets and layered contents onto small drawn boards in different ways: through
 * generator cells, by direct spawn calls and from a level's specifics. The level and its conf are
 * set up first, because Start builds the simulation from them. After that the tests tick the board
 * or call the simulation directly, and compare pictures, chips or goal numbers.
 */
#include <gtest/gtest.h>

#include "match3/sim/spawning/spawn_chip_for_layer.h"
#include "testing/board/drawn_board.h"

namespace game {
namespace {

// The outside cell lies one step from {1, 1} against gravity: {1, 0} when chips fall down, {2, 1}
// when they fall left.
TEST(Spawning, AGeneratorDropsItsChipInFromOutside) {
  struct Case {
    M3Dir gravity;
    M3Pos outside;
  };
  for (const Case& c : {Case{M3Dir::DOWN, {1, 0}}, Case{M3Dir::LEFT, {2, 1}}}) {
    DrawnBoard board(". . .\n. .+ .\n. . .");
    board.spawns = "r";
    for (M3ConfLevelCell& cell : board.Field().cells) cell.gravity = c.gravity;
    M3Sim& m3 = board.Start();
    M3Pos seen;
    m3.OnSpawnNew.Add([&](M3Chip* chip, M3SourceSpawn source) {
      EXPECT_EQ(source, M3SourceSpawn::from_spawner);
      // The position has to be taken inside the callback, since the chip is on its way into the
      // board by the time the tick returns.
      seen = chip->pos();
    });
    board.Tick();
    EXPECT_EQ(seen, c.outside);
    ASSERT_TRUE(board.At({1, 1}));
    EXPECT_NE(board.At({1, 1})->fpos, static_cast<FVec2>(c.outside));  // it moved in the same tick
  }
}

TEST(Spawning, ABlockedGeneratorAndAFullCellBringNothing) {
  DrawnBoard board(".+ r+\nr r");
  board.spawns = "b";
  M3Sim& m3 = board.Start();
  // The block outlasts two ticks, so the chip comes in the third. The lower row is full, so
  // nothing else moves.
  m3.field->cells.At({0, 0})->SetBlockForFall(3);
  board.Tick(2);
  EXPECT_EQ(board.Picture(), Drawn(".+ r+\nr r"));
  board.Tick();
  EXPECT_EQ(board.Picture(), Drawn("b+ r+\nr r"));
}

TEST(Spawning, AWideChipNeedsAllOfItsCells) {
  DrawnBoard board(". r . .");
  board.conf.Chip(M3Chips::box).width = 2;
  M3Sim& m3 = board.Start();
  const auto spawn = [&](M3Pos pos) {
    return m3.SpawnAt(pos, m3.assets->NewChip(KindOf(M3Chips::box), 1), M3SourceSpawn::from_invasion);
  };
  // Two cells wide, the box would need {1, 0}, where the red chip is. From {3, 0} it would reach
  // past the edge, and only {2, 0} has both cells free.
  EXPECT_FALSE(spawn({0, 0}));
  EXPECT_FALSE(spawn({3, 0}));
  EXPECT_TRUE(spawn({2, 0}));
  EXPECT_EQ(m3.field->chips.size(), 2u);
  EXPECT_EQ(board.At({2, 0}), board.At({3, 0}));
}

TEST(Spawning, AGoalToRemoveAllGrowsWithWhatAppears) {
  DrawnBoard board("X . . .");
  M3ConfLevelGoal& goal = board.Field().goals.front();
  goal.type = M3GoalType::REMOVE_ALL;
  goal.id = KindOf(M3Chips::box);
  M3Sim& m3 = board.Start();
  int changes = 0;
  m3.OnChangeGoal.Add([&](M3Goals::Goal*, M3Pos, M3GoalAnimType, M3ICellObject*, M3Barrier*) { ++changes; });
  M3Goals::Goal& boxes = *m3.field->goals.Find(goal.type, goal.id);
  // The number comes from the board: one box is drawn, so one is required.
  EXPECT_EQ(boxes.required_num, 1);
  m3.SpawnAt({1, 0}, m3.assets->NewChip(goal.id, 1), M3SourceSpawn::from_parent);
  m3.SpawnAt({2, 0}, m3.assets->NewChip(KindOf(M3Chips::red), 1), M3SourceSpawn::from_parent);
  EXPECT_EQ(boxes.required_num, 2);
  EXPECT_EQ(changes, 1);

  // What comes after the last one is not asked for, even while the board still moves.
  boxes.collected_num = 2;
  board.Tick();
  // The goal stands at 2 of 2, but TickGoals declares a win only on an idle board.
  EXPECT_FALSE(m3.is_win);
  m3.SpawnAt({3, 0}, m3.assets->NewChip(goal.id, 1), M3SourceSpawn::from_parent);
  EXPECT_EQ(boxes.required_num, 2);
}

TEST(Spawning, CarpetsSpreadUnderWhatLetsThem) {
  DrawnBoard board("r rw X . K");
  board.conf.Chip(M3Chips::key).push_mat = true;
  M3Sim& m3 = board.Start();
  // Every cell is tried, and three take the carpet: the plain chip, the empty cell and the key,
  // whose conf has push_mat set.
  for (std::int32_t x = 0; x < 5; ++x) m3.TrySpawnAtMap({x, 0}, KindOf(M3Mats::carpet));
  EXPECT_EQ(board.Picture(), Drawn("r~ rw X .~ K~"));
}

TEST(Spawning, ALevelHidesChipsInItsLayers) {
  DrawnBoard board(".' .' .' .'\n. . . .");
  M3ConfLevelSpecifics& wish = board.level.specifics.emplace_back();
  wish.type = M3LevelSpecificsType::SetSpawnChipForLayer;
  wish.sparams = {0, std::int32_t(M3ChipsLayered::ice), std::int32_t(M3Chips::key), 2, 1, 0, 3, 1};
  const M3Sim& m3 = board.Start();
  EXPECT_EQ(m3.field->chips.size(), 2u);
  EXPECT_FALSE(board.At({0, 0}));  // outside of the rectangle
  // The chip on the field is the outer layer, and the key is its child.
  for (const M3Chip* chip : m3.field->chips) EXPECT_EQ(chip->child->type(), KindOf(M3Chips::key));

  M3ConfLevelSpecifics four_numbers;
  four_numbers.sparams = {0, 1, 2, 3};
  EXPECT_FALSE(M3SpecificsParamsSpawnChipForLayer(four_numbers).rect.Contains({0, 0}));
}

}  // namespace
}  // namespace game

/*
 * Checks the small rules of cells, chips, barriers and damage stages. Most cases build one object
 * from a default record and call it directly. Those that need placed objects draw a board as text
 * and start it before they reach into its cells.
 */
#include "match3/sim/board/cell.h"

#include <gtest/gtest.h>

#include "testing/board/drawn_board.h"

namespace game {
namespace {

TEST(HandledDamage, ComesFromTheNearestStageBelow) {
  // Life 4 falls between stages 3 and 5 and takes the type of stage 3. Life 0 has no stage below
  // it, so the first entry answers.
  std::vector<M3Damage> stages(3);
  stages[0].life = 1;
  stages[0].type = M3DamageType::MATCH;
  stages[1].life = 3;
  stages[1].type = M3DamageType::BOMB_DIRECT;
  stages[2].life = 5;
  stages[2].type = M3DamageType::SYSTEM;
  const struct {
    std::int32_t life;
    M3DamageType type;
  } cases[] = {{4, M3DamageType::BOMB_DIRECT}, {3, M3DamageType::BOMB_DIRECT}, {0, M3DamageType::MATCH}};
  for (const auto& [life, type] : cases) EXPECT_EQ(HandledDamage(stages, life), type) << life;
  EXPECT_EQ(HandledDamage({}, 1), M3DamageType::NONE);
}

TEST(M3Chip, WithoutALifeOfItsOwnIsImmortal) {
  M3ConfChip conf;
  conf.max_life = 0;
  M3Chip chip(conf);
  chip.SetLife(7);
  EXPECT_TRUE(chip.is_immortal());
  EXPECT_EQ(chip.life, 1);
}

TEST(M3Chip, TellsWhenItLeavesItsCell) {
  M3ConfChip conf;
  M3Chip chip(conf), child(conf);
  chip.set_pos({1, 1});
  // Nothing has begun yet, so the chip is idle and stays.
  EXPECT_FALSE(chip.IsLeavesPos({1, 1}));
  chip.fall_target = {1, 2};
  EXPECT_TRUE(chip.IsLeavesPos({1, 1}));
  EXPECT_FALSE(chip.IsLeavesPos({1, 2}));
  // The fall target is still set, but holding a child overrides it.
  chip.child = &child;
  EXPECT_FALSE(chip.IsLeavesPos({1, 1}));
}

TEST(M3Chip, DescribesItselfForLogs) {
  DrawnBoard board("r g");
  board.Start();
  M3Chip& chip = *board.At({0, 0});
  chip.external_control = 2;
  chip.fall_target = {0, 1};
  // The star means not idle, c2 the two outstanding holds and g the fall.
  EXPECT_EQ(chip.ToString(), "red at x:0,y:0 *c2g ft: x:0,y:1");
}

TEST(M3Cell, KeepsTheLongerBlockUnlessForced) {
  // Declared before the cell, which keeps a pointer to it.
  M3ConfLevelCell conf;
  M3Cell cell(conf);
  cell.SetBlockForFall(5);
  cell.SetBlockForFall(3);
  EXPECT_EQ(cell.block_for_fall_sequence_ticks, 5);
  cell.SetBlockForFall(3, true);
  EXPECT_EQ(cell.block_for_fall_sequence_ticks, 3);
}

TEST(M3Cell, LetsGoOfOneObjectAlone) {
  DrawnBoard board("rw~");
  board.Start();
  M3Cell& cell = *board.m3->field->cells.At({0, 0});
  EXPECT_EQ(cell.Unplace(cell.cover), &cell);
  EXPECT_EQ(cell.Unplace(nullptr), nullptr);
  // Only the cover is gone from the picture; the rest of the cell is untouched.
  EXPECT_EQ(board.Picture(), Drawn("r~"));
}

TEST(M3Barrier, ListsItsCellsColumnByColumn) {
  M3ConfBarrier conf;
  M3Barrier barrier(conf);
  barrier.set_pos({3, 1});
  barrier.width = barrier.height = 2;
  // x changes slowest: both rows of column 3 come before column 4.
  EXPECT_EQ(barrier.GetCellPosList().ToString(), "(x:3,y:1)(x:3,y:2)(x:4,y:1)(x:4,y:2)");
}

}  // namespace
}  // namespace game

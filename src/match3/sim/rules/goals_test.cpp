/*
 * Covers goals from single counters up to whole levels. The first tests fill M3Goals and
 * M3GoalsSummary by hand. The others draw a one-row board as text, put goals into its
 * configuration, start the sim and then damage, swallow, spawn or swap chips. Goals and zones must
 * be configured before Start, and ticks must run before a zone switch can be seen. Most checks
 * compare what a goal still asks for with what is left on the board.
 */
#include "match3/sim/rules/goals.h"

#include <gmock/gmock.h>

#include "testing/board/drawn_board.h"

namespace game {
namespace {

using testing::ElementsAre;

constexpr std::uint32_t RED = KindOf(M3Chips::red);
constexpr std::uint32_t CARPET = KindOf(M3Mats::carpet);

M3ConfLevelGoal Goal(M3GoalType type, std::uint32_t id, std::int32_t amount) {
  M3ConfLevelGoal goal;
  goal.type = type;
  goal.id = id;
  goal.amount = amount;
  return goal;
}

TEST(M3Goals, StayOpenWhileAScriptHoldsThem) {
  M3Goals::Goal goal;
  // One of one is collected, so the goal is complete until the block raises blocks_num to 1. From
  // then on it is open and can collect again, and it reports 1 as remaining although the count is
  // already met.
  goal.required_num = 1;
  goal.collected_num = 1;
  EXPECT_TRUE(goal.is_complete());
  EXPECT_FALSE(goal.can_collect());
  goal.set_block_flag(true);
  EXPECT_FALSE(goal.is_complete());
  EXPECT_TRUE(goal.can_collect());
  EXPECT_EQ(goal.reminder_num(), 1);
  goal.set_block_flag(false);
  // This release has no hold to match it. The counter stops at 0 instead of going to -1, so a
  // later hold would still block the goal.
  goal.set_block_flag(false);
  EXPECT_EQ(goal.blocks_num, 0);
}

TEST(M3GoalsSummary, SumsWhatZonesShare) {
  M3Goals one, other;
  one.Declare(M3GoalType::REMOVE, RED, 5, 1);
  other.Declare(M3GoalType::REMOVE, RED, 5, 3);
  M3GoalsSummary summary;
  summary.Add(one);
  summary.Add(other);
  // Adding the same goals twice must not count them twice: the sum is 5 + 5 = 10, not 15. The
  // priorities 1 and 3 are not added up; the sum takes 3.
  summary.Add(other);
  ASSERT_EQ(summary.summed_goals.size(), 1u);
  EXPECT_EQ(summary.summed_goals[0].required_num, 10);
  EXPECT_EQ(summary.summed_goals[0].priority, 3);
}

TEST(M3GoalsSummary, ALevelThatCollectsEndsWithItsTurns) {
  M3Goals goals;
  goals.Declare(M3GoalType::COLLECT, RED, 0, 1);
  M3GoalsSummary summary;
  summary.Add(goals);
  EXPECT_FALSE(summary.IsComplete(1));
  EXPECT_TRUE(summary.IsComplete(0));
  // A turn is left again, yet the answer stays true, because completion is kept once it has been
  // reached. The three calls therefore have to come in this order.
  EXPECT_FALSE(summary.IsComplete(1));
}

TEST(Goals, HearOfEveryRemovedObjectFiveTimes) {
  DrawnBoard board("r g");
  // The tag lets one red chip serve the REMOVE_TAG goal as well as the two goals that name its
  // kind.
  board.conf.Chip(M3Chips::red).goal_tag = M3GoalTags::letter;
  board.Field().goals = {Goal(M3GoalType::REMOVE, RED, 9), Goal(M3GoalType::REMOVE_ALL, RED, 9),
                         Goal(M3GoalType::REMOVE_TAG, KindOf(M3GoalTags::letter), 9)};
  M3Sim& m3 = board.Start();
  std::vector<M3GoalType> changed, heard;
  m3.OnChangeGoal.Add([&changed](M3Goals::Goal* goal, M3Pos, M3GoalAnimType, M3ICellObject*, M3Barrier*) {
    changed.push_back(goal->type);
  });
  m3.DeclareOnEventGoalHandler(
      [&heard](M3GoalType type, std::uint32_t, M3Pos, M3GoalAnimType, M3ICellObject*) { heard.push_back(type); });
  // The configuration asks for 9, but a REMOVE_ALL goal counts the board, and the picture holds
  // one red chip.
  EXPECT_EQ(m3.field->goals.Find(M3GoalType::REMOVE_ALL, RED)->required_num, 1);  // what there is
  m3.DamageAt({0, 0}, M3DamageType::SYSTEM);
  EXPECT_THAT(changed, ElementsAre(M3GoalType::REMOVE, M3GoalType::REMOVE_ALL, M3GoalType::REMOVE_TAG));
  // The handler hears five events for one chip, while just three goals change. COLLECT comes
  // through although the field has no such goal, and the second REMOVE_ALL changes none.
  EXPECT_THAT(heard, ElementsAre(M3GoalType::COLLECT, M3GoalType::REMOVE, M3GoalType::REMOVE_ALL,
                                 M3GoalType::REMOVE_TAG, M3GoalType::REMOVE_ALL));
}

TEST(Goals, StopAskingForWhatHasGoneUncounted) {
  DrawnBoard board("r g b");
  board.Field().goals = {Goal(M3GoalType::REMOVE_ALL, RED, 0)};
  M3Sim& m3 = board.Start();
  board.TickUntilIdle();
  // The chip leaves without counting as collected, so the goal can be met only by lowering what it
  // requires.
  m3.SwallowChip(*board.At({0, 0}));
  m3.CheckUserTurn();
  board.Tick(60);
  // Five turns are left, so running out of turns can't be what completes the level.
  EXPECT_TRUE(m3.goals.IsComplete(5));
}

TEST(Goals, ToFillAskForTheUncoveredCellsUntilTheyAreTracked) {
  DrawnBoard board("r~ g b .");
  M3ConfLevelCell& belt = board.Field().cells[3];
  belt.chip_belt = M3Belts::generic;
  board.Field().goals = {Goal(M3GoalType::FILL_MAT, CARPET, 0)};
  M3Sim& m3 = board.Start();
  M3Goals::Goal& goal = *m3.field->goals.Find(M3GoalType::FILL_MAT, CARPET);
  // Of the four cells, the first has carpet already and the last has a belt, which leaves 2.
  EXPECT_EQ(goal.required_num, 2);
  m3.SpawnAtMat({1, 0}, m3.assets->NewMat(CARPET));
  EXPECT_FALSE(m3.SpawnAtMat({3, 0}, m3.assets->NewMat(CARPET)));
  EXPECT_EQ(goal.collected_num, 1);
  // Covering a cell raises the collected count alone. If the requirement were still taken from the
  // uncovered cells, it would have dropped to 1 and the progress would count twice.
  EXPECT_EQ(goal.required_num, 2);
}

// Two cells and a goal for each.
DrawnBoard WithZones(const char* picture, M3ConfLevelGoal first, M3ConfLevelGoal second) {
  DrawnBoard board(picture);
  board.Field().goals.clear();
  board.Field().zones.resize(2);
  for (std::size_t i = 0; i < 2; ++i) {
    M3ConfLevelFieldZone& zone = board.Field().zones[i];
    // The zones start at x = 0 and x = 2 and are two cells wide, so the picture has to be one row
    // of four cells.
    zone.pos.x = std::int32_t(i) * 2;
    zone.width = 2;
    zone.height = 1;
    zone.goals = {i ? second : first};
  }
  return board;
}

TEST(Zones, AskForWhatIsThere) {
  DrawnBoard board =
      WithZones("r g K K", Goal(M3GoalType::REMOVE, RED, 1), Goal(M3GoalType::REMOVE_ALL, KindOf(M3Chips::key), 0));
  M3Sim& m3 = board.Start();
  const M3Goals::Goal& keys = m3.field->zones[1]->goals.goals[0];
  // This key goes while the first zone is still being played. The second zone's goal keeps asking
  // for 2 until the switch is finished, and then asks for 1.
  m3.SwallowChip(*board.At({2, 0}));
  m3.DamageAt({0, 0}, M3DamageType::BOMB_DIRECT);
  board.Tick(2);
  EXPECT_EQ(keys.reminder_num(), 2);
  m3.TryFinishSwitchToNextZoneOrField();
  board.Tick(54);
  EXPECT_EQ(keys.reminder_num(), 1);
  board.TickUntilIdle();
  m3.CheckUserTurn();
  // The swaps carry the last key from x = 3 to x = 1, out of the zone that wants it. It is still
  // on the board at the end, yet the level is complete.
  m3.SwapNoMatch({1, 0}, {2, 0});
  m3.SwapNoMatch({2, 0}, {3, 0});
  m3.SwapNoMatch({1, 0}, {2, 0});
  board.TickUntilIdle();
  EXPECT_EQ(board.Picture(), Drawn(". K . g"));
  EXPECT_TRUE(m3.goals.IsComplete(5));
}

TEST(Goals, DontCountPiecesTwiceThatLandBeforeTheirGiverIsGone) {
  constexpr std::uint32_t BLUE = KindOf(M3Chips::blue);
  DrawnBoard board("X . .");
  M3ConfPrecalcGoals given;
  given.type = BLUE;
  // The box is declared to give blue, so the goal can ask for a blue chip before there is one on
  // the board.
  board.conf.Chip(M3Chips::box).precalc_goals_specs = {given};
  board.Field().goals = {Goal(M3GoalType::REMOVE_ALL, BLUE, 0)};
  M3Sim& m3 = board.Start();
  m3.DamageAt({0, 0}, M3DamageType::BOMB_DIRECT);
  // No tick runs between the damage and the spawn, so the box and the piece from it are on the
  // board together. Counting both would make the requirement 2.
  m3.SpawnAt({1, 0}, m3.assets->NewChip(BLUE, 1), M3SourceSpawn::from_parent);
  EXPECT_TRUE(board.At({0, 0}));
  EXPECT_EQ(m3.field->goals.Find(M3GoalType::REMOVE_ALL, BLUE)->required_num, 1);
}

TEST(Zones, AskForNothingMoreOnceTheyAreDone) {
  constexpr std::uint32_t BOX = KindOf(M3Chips::box);
  DrawnBoard board =
      WithZones("X . b .", Goal(M3GoalType::REMOVE_ALL, BOX, 0), Goal(M3GoalType::REMOVE, KindOf(M3Chips::blue), 1));
  board.Field().goals = {Goal(M3GoalType::REMOVE_ALL, BOX, 0)};
  M3Sim& m3 = board.Start();
  const auto bring_box = [&] { m3.SpawnAt({1, 0}, m3.assets->NewChip(BOX, 1), M3SourceSpawn::from_parent); };
  m3.DamageAt({0, 0}, M3DamageType::BOMB_DIRECT);
  board.Tick();
  EXPECT_TRUE(m3.wait_field_switch);
  // The first box arrives while the switch is pending and a second one after it. Neither may
  // reopen the finished zone's goal or the field's own, so the level completes with a box still
  // lying at x = 1.
  bring_box();
  m3.TryFinishSwitchToNextZoneOrField();
  board.Tick(54);
  m3.DestroyAt({1, 0});
  bring_box();
  m3.DamageAt({2, 0}, M3DamageType::BOMB_DIRECT);
  EXPECT_TRUE(m3.goals.IsComplete(5));
}

TEST(Zones, NeedNoMoreCarpetOnceTheyAreDone) {
  DrawnBoard board =
      WithZones("r~ g b y~", Goal(M3GoalType::REMOVE, RED, 1), Goal(M3GoalType::REMOVE, KindOf(M3Chips::blue), 1));
  board.Field().goals = {Goal(M3GoalType::FILL_MAT, CARPET, 0)};
  M3Sim& m3 = board.Start();
  const M3Goals::Goal& carpet = m3.field->goals.goals[0];
  EXPECT_EQ(carpet.reminder_num(), 2);
  m3.DamageAt({0, 0}, M3DamageType::BOMB_DIRECT);
  board.Tick();
  m3.TryFinishSwitchToNextZoneOrField();
  board.Tick(54);
  // The bare cells are x = 1 and x = 2. The first belongs to the finished zone and is no longer
  // asked for, which leaves 1.
  EXPECT_EQ(carpet.reminder_num(), 1);
}

TEST(Zones, ArePlayedOneAfterTheOther) {
  DrawnBoard board =
      WithZones("r g b y", Goal(M3GoalType::REMOVE, RED, 1), Goal(M3GoalType::REMOVE, KindOf(M3Chips::blue), 1));
  M3Sim& m3 = board.Start();
  M3FieldZone* announced = nullptr;
  m3.OnNextZoneSwitch.Add([&announced](M3FieldZone* zone) { announced = zone; });
  EXPECT_EQ(m3.DamageAt({2, 0}, M3DamageType::BOMB_DIRECT), M3DamageResponse::NONE);  // not yet
  m3.DamageAt({0, 0}, M3DamageType::BOMB_DIRECT);
  board.Tick();
  // Listeners are told of the next zone before the switch is finished. Its chips take damage only
  // after the switch, as the two DamageAt calls on the same cell show.
  EXPECT_EQ(announced, m3.field->zones[1].get());
  EXPECT_EQ(m3.TryFinishSwitchToNextZoneOrField(), 1);
  board.Tick(54);
  EXPECT_EQ(m3.DamageAt({2, 0}, M3DamageType::BOMB_DIRECT), M3DamageResponse::HIT);
  EXPECT_TRUE(m3.goals.IsComplete(5));
}

}  // namespace
}  // namespace game

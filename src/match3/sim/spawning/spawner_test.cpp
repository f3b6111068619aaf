/*
 * Checks the limits and periods of a generator, the colours behind random chips, the queues
 * released first and the tables that spawn assistants fill. The period and limit tests draw many
 * times from one spawner and compare the letters drawn, so its history carries over from draw to
 * draw. Their chances are lopsided, so that a rule which did nothing would show in the string. The
 * drawn specs are not put on the board, and what the board holds changes only where a test changes
 * it.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>

#include "match3/sim/spawning/multi_type_spawner.h"
#include "match3/sim/spawning/spawn_assistant.h"
#include "testing/board/drawn_board.h"

namespace game {
namespace {

using testing::ElementsAre;

M3SpawnerEntry Entry(M3Chips kind, std::int32_t chance = 1) {
  M3SpawnerEntry entry;
  entry.obj = {KindOf(kind), 1, 0, 1};
  entry.chance = chance;
  return entry;
}

// The spawner keeps references to the matcher and the random source, so both must be declared
// before it: members are built in this order and destroyed in reverse.
class Spawner : public testing::Test {
 protected:
  explicit Spawner(std::string_view picture = ". . .\n. . .\n. . .") : board(picture) { board.Start(); }

  // Gives one letter per spawn, the first of the chip's name in the table, so kinds used together
  // need different initials. Each call goes on from the spawns made before it.
  std::string Draw(int count) {
    std::string drawn;
    for (int i = 0; i < count; ++i)
      drawn += TableOf(M3Chips::clear).find(std::int32_t(spawner.MakeForSpawn(*board.m3->assets).type))->name[0];
    return drawn;
  }

  DrawnBoard board;
  M3FixedRandom rand{5};
  M3Matcher matcher{true};
  M3Spawner spawner{matcher, rand, 10};
};

TEST_F(Spawner, ForcesAKindAtEveryPeriodAndNowhereElse) {
  spawner.AddType(Entry(M3Chips::red), false);
  M3SpawnerEntry green = Entry(M3Chips::green, 50);
  // Red has 1 chance against 50, yet spawns 1 and 2 must be red: the period forces green at 3, 6
  // and 9 and also bars it everywhere else.
  green.force_period = 3;
  spawner.AddType(green, false);
  EXPECT_EQ(Draw(9), "rrgrrgrrg");
}

TEST_F(Spawner, KeepsAKindApartAndBringsItBack) {
  spawner.AddType(Entry(M3Chips::red), false);
  M3SpawnerEntry green = Entry(M3Chips::green, 1000);
  // Green outweighs red 1000 to 1, so it comes as soon as it is allowed. The string opens with two
  // reds because the bar also holds while fewer than two spawns have been made.
  green.min_period = 2;
  spawner.AddType(green, false);
  EXPECT_EQ(Draw(8), "rrgrrgrr");

  M3Spawner rare(matcher, rand, 10);
  rare.AddType(Entry(M3Chips::red, 100000), false);
  M3SpawnerEntry blue = Entry(M3Chips::blue, 0);
  // With a chance of 0 blue comes by force alone: four spawns without it, then blue as the fifth,
  // and the count starts again for the tenth.
  blue.max_period = 4;
  rare.AddType(blue, false);
  std::string drawn;
  for (int i = 0; i < 10; ++i) drawn += rare.MakeForSpawn(*board.m3->assets).type == blue.obj.type ? 'b' : 'r';
  EXPECT_EQ(drawn, "rrrrbrrrrb");
}

TEST_F(Spawner, StopsAtItsLimits) {
  spawner.AddType(Entry(M3Chips::red), false);
  M3SpawnerEntry green = Entry(M3Chips::green, 1000);
  // Green wins the first two draws by weight and is then barred for good, which leaves red.
  green.max_to_spawn = 2;
  spawner.AddType(green, false);
  EXPECT_EQ(Draw(6), "ggrrrr");
  // Still 2 after both greens are out: the method gives the limit itself and not what is left of
  // it.
  EXPECT_EQ(spawner.GetMaxToSpawnChips(KindOf(M3Chips::green)), 2);
  EXPECT_EQ(spawner.GetMaxToSpawnChips(KindOf(M3Chips::red)), -1);
}

TEST(SpawnerOnABoard, CountsWhatStandsThere) {
  DrawnBoard board("b b r\n. . .");
  board.Start();
  M3FixedRandom rand(1);
  M3Matcher matcher(true);
  M3Spawner spawner(matcher, rand, 10);
  M3SpawnerEntry blue = Entry(M3Chips::blue, 1000), yellow = Entry(M3Chips::yellow, 0);
  // The board already shows two blues, so this limit is reached before the first draw.
  blue.max_on_screen = 2;
  yellow.min_on_screen = true;
  spawner.AddType(blue, false);
  spawner.AddType(Entry(M3Chips::red, 1000), false);
  // Blue and red weigh the same, so without the limit twenty draws would miss blue about once in a
  // million tries.
  const auto draws_blue = [&] {
    for (int i = 0; i < 20; ++i)
      if (spawner.MakeForSpawn(*board.m3->assets).type == KindOf(M3Chips::blue)) return true;
    return false;
  };
  EXPECT_FALSE(draws_blue());
  M3Cell& cell = *board.m3->field->cells.At({0, 0});
  // The chip of a marked cell does not count as on screen. One blue is left against the limit of
  // 2, and blue can be drawn again.
  cell.AddMark(1);
  EXPECT_TRUE(draws_blue());
  cell.RemoveMark(1);
  // Yellow joins only now, because with none on the board it would be forced at every draw and
  // draws_blue could not find a blue.
  spawner.AddType(yellow, false);
  EXPECT_EQ(spawner.MakeForSpawn(*board.m3->assets).type, KindOf(M3Chips::yellow));
  EXPECT_TRUE(spawner.MakeForSpawnAt(*board.m3->assets, {0, 0}).is_none());  // the cell is taken
}

// Also where colours are rare among the special chips.
TEST_F(Spawner, GivesCertainRandomChipsOneColourEach) {
  for (int seed = 0; seed < 20; ++seed) {
    M3FixedRandom chance(seed);
    M3Spawner mixed(matcher, chance, 10);
    // Four colours of chance 1 stand against five specials of chance 3, so a colour has only 4 of
    // 19 shares in a plain draw.
    for (M3Chips kind : {M3Chips::red, M3Chips::green, M3Chips::blue, M3Chips::yellow})
      mixed.AddType(Entry(kind), false);
    for (M3Chips kind : {M3Chips::rocket, M3Chips::hbomb, M3Chips::vbomb, M3Chips::bbomb, M3Chips::box})
      mixed.AddType(Entry(kind, 3), false);
    std::map<std::uint32_t, int> colours;
    for (M3Chips random_chip : {M3Chips::random_1, M3Chips::random_2, M3Chips::random_3, M3Chips::random_4}) {
      const M3SpawnSpec colour = mixed.GetChipForCertainRandom(KindOf(random_chip));
      EXPECT_EQ(mixed.GetChipForCertainRandom(KindOf(random_chip)), colour);
      if (IsRegularChip(colour.type)) ++colours[colour.type];
    }
    // Four keys from four random chips prove two things at once: each got a regular colour, and no
    // two got the same.
    EXPECT_EQ(colours.size(), 4u) << seed;
  }
}

// Four random chips share two colours here, so distinct ones cannot be had. The request must still
// end with a regular chip.
TEST_F(Spawner, RepeatsAColourWhereTheLevelHasFewerThanRandomChips) {
  M3Spawner two_colours(matcher, rand, 10);
  for (M3Chips kind : {M3Chips::red, M3Chips::green}) two_colours.AddType(Entry(kind), false);
  for (M3Chips random_chip : {M3Chips::random_1, M3Chips::random_2, M3Chips::random_3, M3Chips::random_4})
    EXPECT_TRUE(IsRegularChip(two_colours.GetChipForCertainRandom(KindOf(random_chip)).type));
}

TEST(MultiTypeSpawner, GivesEveryCellItsOwnQueueOrAllTheSame) {
  DrawnBoard board(".+ .+\n. .");
  M3FixedRandom rand(1);
  M3Matcher matcher(true);
  for (const bool for_instance : {true, false}) {
    auto spawner = std::make_unique<M3MultiTypeSpawner>(matcher, rand, std::make_shared<M3BaseSpawnAssistant>(), 10);
    spawner->AddType(1, Entry(M3Chips::red));
    for (M3Chips first : {M3Chips::blue, M3Chips::green})
      spawner->AddChipToInitialQueue(1, Entry(first).obj, for_instance);
    // The sim takes over the spawner, which is reached through m3.spawner from here on.
    M3Sim m3(FInt::FromParts(0, 50), board.conf, board.level, std::make_unique<M3Matcher>(true), std::move(spawner),
             nullptr, std::make_shared<M3FixedRandom>(1), nullptr, nullptr);
    // The starting board has used up a shared queue.
    std::vector<std::uint32_t> drawn;
    for (M3Chip* chip : m3.field->chips) m3.DestroyChip(chip, true);
    for (M3Pos pos : {M3Pos(0, 0), M3Pos(1, 0)}) {
      // An occupied cell would be given none, so it is emptied before the spawner is asked.
      m3.field->cells.At(pos)->chip = nullptr;
      drawn.push_back(m3.spawner->MakeForSpawnAt(*m3.assets, pos).type);
    }
    // With a queue per cell both begin at blue, whereas a common queue would have given the second
    // cell green. Once the shared queue is used up, only red is left in the tables.
    const std::uint32_t first = KindOf(for_instance ? M3Chips::blue : M3Chips::red);
    EXPECT_THAT(drawn, ElementsAre(first, first));
  }
}

std::map<std::uint32_t, int> Shares(const std::vector<M3SpawnSpec>& table) {
  std::map<std::uint32_t, int> shares;
  for (const M3SpawnSpec& spec : table) ++shares[spec.type];
  return shares;
}

TEST(SpawnAssistant, FillsTheTablesByChanceAndHelpsWhoLosesOften) {
  M3SimplificationByLosses rules;
  M3SimplificationByLossesLevel& level = rules.levels.emplace_back();
  level.lvl = 7;
  // A rule holds from its attempt up to the next one: attempt 2 is below both, 3 gets 1.5, and 9
  // still gets 2.0.
  for (const auto& [attempt, factor] : {std::pair{3u, 1.5f}, {6u, 2.0f}}) {
    M3SimplificationByLossesRule& rule = level.rules.emplace_back();
    rule.attempt = attempt;
    rule.factor = factor;
  }
  const std::vector<M3SpawnerEntry> entries = {Entry(M3Chips::red), Entry(M3Chips::green, 2), Entry(M3Chips::blue)};
  struct Case {
    std::uint32_t attempt;
    std::vector<int> running;  // red, green, blue
  };
  // The factor raises green's chance of 2. At 1.5 it counts as 3 of 5, about 600 places, and at
  // 2.0 as 4 of 6, about 666. Each case adds up to 1000, with blue holding the few places that
  // rounding takes from the others.
  for (const Case& c : {Case{2, {250, 500, 250}}, Case{3, {199, 599, 202}}, Case{9, {166, 666, 168}}}) {
    M3SpawnAssistantByLosses assistant({rules}, 7, M3LevelOfDifficulty::Normal, c.attempt);
    std::vector<M3SpawnSpec> initial(1000), running(1000);
    M3FixedRandom rand(1);
    assistant.UpdateRandTables(initial, running, 1000, rand, entries);
    for (std::size_t i = 0; i < 3; ++i) {
      EXPECT_EQ(Shares(running)[entries[i].obj.type], c.running[i]) << "attempt " << c.attempt;
      // The starting board's table keeps the plain shares of 1, 2 and 1 at any of these attempts.
      EXPECT_EQ(Shares(initial)[entries[i].obj.type], i == 1 ? 500 : 250);
    }
  }
  // A level without rules keeps the factor 1. The combined assistant gives the 1.5 earned by
  // losses and not its product with 1.2.
  EXPECT_EQ(M3SpawnAssistantByLosses({rules}, 8, M3LevelOfDifficulty::Normal, 9).GetSimplificationFactor(false), 1);
  EXPECT_EQ(M3SpawnAssistantCombo({rules}, 7, M3LevelOfDifficulty::Normal, 3, 1.2f).GetSimplificationFactor(false),
            1.5f);
}

}  // namespace
}  // namespace game

/*
 * Exercises M3Boosters against a small config and a fake inventory that starts with five of every
 * booster, then the fake inventory by itself. The fixture declares one callback for every id,
 * whose answer the tests switch through accepts. Cached amounts are read through Find and the
 * stock through the inventory, which shows when a charge really happens.
 */
#include "match3/sim/rules/boosters.h"

#include <gtest/gtest.h>

#include "engine/base/error.h"
#include "match3/sim/rules/fake_boosters_inventory.h"
#include "records/competitions/win_streak.h"
#include "testing/board/drawn_board.h"

namespace game {
namespace {

// The values only need to differ from each other and from 99, which the tests use as an id outside
// the level's list.
constexpr std::uint32_t START = 11, INSTANT = 12, BURNING = 13, STREAK = 14, RAINBOW = 15, USES = 16;
constexpr std::uint32_t LEVEL = 1;

// Each test gets a fresh fixture, so charges and spent marks do not carry over. Static start
// targets are not part of it.
class Boosters : public testing::Test {
 protected:
  Boosters() {
    Add(START, M3BoosterType::Rainbow, M3BoosterUseType::Starting);
    // BURNING is not passed to Init below; it gets into the list through this link.
    Add(INSTANT, M3BoosterType::Hammer, M3BoosterUseType::Instant).burning = BURNING;
    // The burning variant needs its own record, or its entry would have a null conf and Find would
    // miss it.
    Add(BURNING, M3BoosterType::Hammer, M3BoosterUseType::Instant);
    Add(STREAK, M3BoosterType::BBomb, M3BoosterUseType::Starting);
    auto& streaks = conf.Add<ConfWinStreakList>(2);
    // Init looks the list up by this string, not by the numeric id.
    streaks.strid = "@winstreak/all";
    streaks.boosters = {STREAK};
    auto& rainbow = conf.Add<M3ConfAccumulativeBooster>(RAINBOW);
    // The first fill takes 5 energy and the later ones 8.
    rainbow.max_energy = {5, 8};
    rainbow.use_id = USES;
    M3ConfBoosterEnergy& energy = rainbow.energy.emplace_back();
    // One matching pair gives 3, so two pairs make 6 and pass the first step of 5.
    energy.energy = 3;
    energy.chip1 = M3Chips::hbomb;
    energy.chip2 = M3Chips::vbomb;

    boosters.Init({START}, {INSTANT}, {}, RAINBOW);
    // The callback reads accepts when it is called, so a test can change the answer after the
    // setup.
    for (std::uint32_t id : {START, INSTANT, BURNING, STREAK, RAINBOW})
      boosters.DeclareUsing(id, [this](M3Pos, M3Pos) { return accepts; });
  }

  M3ConfBooster& Add(std::uint32_t id, M3BoosterType type, M3BoosterUseType use_type) {
    auto& booster = conf.Add<M3ConfBooster>(id);
    booster.type = type;
    booster.use_type = use_type;
    return booster;
  }
  bool Apply(std::uint32_t id) { return boosters.TryApply(id, M3Pos::None, M3Pos::None, LEVEL); }

  TestConf conf;
  std::shared_ptr<M3FakeBoostersInventory> inventory = std::make_shared<M3FakeBoostersInventory>(5);
  // Members are built in order of declaration, and this one takes conf and inventory, so it must
  // stay below them.
  M3Boosters boosters{conf, inventory};
  bool accepts = true;
};

TEST_F(Boosters, AStartingBoosterIsChargedWithTheNextTurnAndThenSpent) {
  EXPECT_TRUE(Apply(START));
  // The first use is only queued and not yet marked as spent, so a second one is accepted too.
  EXPECT_TRUE(Apply(START));
  EXPECT_EQ(inventory->GetTotalAmount(START), 5);
  boosters.SpendPendingList(LEVEL);
  EXPECT_EQ(inventory->GetTotalAmount(START), 3);
  // Two are lost from the stock of 5, and the booster is now refused because it is marked as
  // spent, not because it ran out.
  EXPECT_FALSE(Apply(START));
  boosters.ResetSpentBoosters();
  EXPECT_TRUE(Apply(START));
}

TEST_F(Boosters, AnInstantBoosterIsChargedAtOnceWhenItWorked) {
  accepts = false;
  EXPECT_FALSE(Apply(INSTANT));
  // The refused use cost nothing.
  EXPECT_EQ(boosters.Find(INSTANT).amount, 5);
  accepts = true;
  EXPECT_TRUE(Apply(INSTANT));
  EXPECT_TRUE(Apply(INSTANT));
  EXPECT_EQ(boosters.Find(INSTANT).amount, 3);
  EXPECT_FALSE(Apply(99));
}

TEST_F(Boosters, BurningAndWinStreakBoostersCountOnlyWhereTheyAreAllowed) {
  inventory->AddBurning(BURNING, 1);
  inventory->AddWinstreak(STREAK, 1);
  EXPECT_TRUE(Apply(BURNING));
  EXPECT_TRUE(Apply(STREAK));
  boosters.set_can_use_burning_boosters(false);
  EXPECT_FALSE(Apply(BURNING));
  EXPECT_FALSE(Apply(STREAK));
  // The switch alone does not touch cached amounts; Update turns them to 0.
  boosters.Update();
  EXPECT_EQ(boosters.Find(BURNING).amount, 0);
  EXPECT_EQ(boosters.FindSimple(BURNING).conf->id, INSTANT);
}

TEST_F(Boosters, TheSuperRainbowFillsAndNeedsMoreEachTime) {
  M3BoosterSuperRainbow& rainbow = *boosters.super_rainbow;
  M3Chip row(conf.Chip(M3Chips::hbomb)), column(conf.Chip(M3Chips::vbomb));
  // A lone chip gives no energy, while the pair counts in either order.
  EXPECT_FALSE(rainbow.TryDamageChips(&row, nullptr));
  EXPECT_TRUE(rainbow.TryDamageChips(&column, &row));
  EXPECT_EQ(rainbow.GetAmount(), 3u);
  // The second pair brings 3 + 3 = 6, enough for 5. Using it starts again from 0, with nothing
  // carried over.
  rainbow.TryDamageChips(&row, &column);
  EXPECT_TRUE(rainbow.ProgressIsReached());
  EXPECT_TRUE(boosters.TryApplySuperRainbow());
  EXPECT_EQ(rainbow.GetAmount(), 0u);
  EXPECT_EQ(rainbow.GetTotalAmount(), 8u);
  EXPECT_TRUE(boosters.TryApplySuperRainbow());
  EXPECT_EQ(rainbow.GetTotalAmount(), 8u);  // the last one stays

  boosters.SpendSuperRainbow(LEVEL);
  // Only a use is charged: 4 remain, so the booster itself keeps its 5.
  EXPECT_EQ(inventory->GetTotalAmount(USES), 4);
  EXPECT_EQ(inventory->GetTotalAmount(RAINBOW), 5);
}

TEST_F(Boosters, ASuperRainbowThatNeedsNoEnergyIsLeftOut) {
  conf.Add<M3ConfAccumulativeBooster>(99);
  M3Boosters without(conf, inventory);
  without.Init({}, {}, {}, 99);
  EXPECT_FALSE(without.super_rainbow);
}

TEST(StartBoosterTargets, AreTakenOnce) {
  // The targets are static, so anything left by another test has to go first.
  M3Boosters::ResetStartBoosterTargets();
  const std::uint32_t hbomb = KindOf(M3Chips::hbomb);
  M3Boosters::SaveStartBoosterTarget(hbomb, {1, 2});
  EXPECT_THROW(M3Boosters::SaveStartBoosterTarget(hbomb, {1, 2}), Error);
  M3Pos pos1, pos2;
  EXPECT_FALSE(M3Boosters::TryGetStartBoosterTarget(M3BoosterType::HBBomb, pos1, pos2));
  EXPECT_EQ(pos1, M3Pos(1, 2));
  EXPECT_FALSE(M3Boosters::TryGetStartBoosterTarget(M3BoosterType::HBomb, pos1, pos2));  // it took the one there was
}

TEST(FakeBoostersInventory, KeepsTheLastOne) {
  M3FakeBoostersInventory inventory(3);
  EXPECT_TRUE(inventory.Spend(7, 2, LEVEL));
  // 3 - 2 leaves 1, and the last one is refused. Two victorious ones raise the total to 3, so
  // spending 3 is refused as well.
  EXPECT_FALSE(inventory.Spend(7, 1, LEVEL));
  inventory.AddVictorious(7, 2);
  EXPECT_FALSE(inventory.Spend(7, 3, LEVEL));
  EXPECT_TRUE(inventory.Spend(7, 2, LEVEL));  // those of the level go first
  inventory.AddTemporary(7);
  // A temporary booster covers a charge of any size and is used up by it.
  EXPECT_TRUE(inventory.Spend(7, 50, LEVEL));
  EXPECT_FALSE(inventory.HasTemporary(7));
  EXPECT_EQ(inventory.GetTotalAmount(7), 1);
}

}  // namespace
}  // namespace game

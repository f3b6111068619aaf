/*
 * Rolls small reward trees with a scripted random source and compares the ids that come out, in
 * order. The later tests cover the counting in RewardUtils and the random sources themselves.
 */
#include "progression/rewards/random_reward_generator.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "progression/rewards/reward_utils.h"
#include "records/progression/stock_enums.h"
#include "records/shared/rewards.h"
#include "testing/test_scripts.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Gives the numbers that the test wants, and writes down the ranges.
class Dice : public IRandom {
 public:
  explicit Dice(std::vector<std::int32_t> numbers) : numbers(std::move(numbers)) {}
  std::int32_t GetRandomRange(std::int32_t, std::int32_t max) override {
    ranges.push_back(max);
    // at() throws once the numbers run out, so a Dice without numbers also proves that nothing was
    // drawn.
    return numbers.at(ranges.size() - 1);
  }
  std::vector<std::int32_t> numbers, ranges;
};

ConfReward Node(std::uint32_t item, std::uint32_t p = 100) {
  ConfReward node;
  node.proto_id = item;
  node.p = p;
  return node;
}

std::vector<std::uint32_t> Roll(const ConfReward& tree, IRandom& dice,
                                RandomRewardGenerator::Predicate block = nullptr) {
  std::vector<std::uint32_t> ids;
  for (const ItemAmount& item : RandomRewardGenerator::Generate(tree, dice, std::move(block)))
    ids.push_back(item.proto_id);
  return ids;
}

// Each of the two rounds rolls item 2 anew: 30 passes against 30, 31 fails. The nodes with a p of
// 100 draw nothing, which is why just two ranges are noted.
TEST(RandomRewardGenerator, RollsEachChildByItsChance) {
  ConfReward tree = Node(1);
  tree.times = 2;
  tree.all = {Node(2, 30), Node(3)};
  Dice dice({30, 31});
  EXPECT_THAT(Roll(tree, dice), ElementsAre(1, 2, 3, 1, 3));
  EXPECT_THAT(dice.ranges, ElementsAre(100, 100));
}

TEST(RandomRewardGenerator, ChoosesOneByWeight) {
  ConfReward tree;
  tree.one_of = {Node(1, 50), Node(2, 50)};
  for (const auto& [number, chosen] : {std::pair{0, 1u}, {50, 1u}, {51, 2u}, {99, 2u}}) {
    Dice dice({number});
    EXPECT_THAT(Roll(tree, dice), ElementsAre(chosen)) << number;
  }
  // Blocked options and options without weight both leave a sum of 0, so this empty Dice is not
  // asked.
  Dice none({});
  EXPECT_THAT(Roll(tree, none, [](const ConfReward&) { return true; }), IsEmpty());
  tree.one_of = {Node(1, 0), Node(2, 0)};
  EXPECT_THAT(Roll(tree, none), IsEmpty());
}

TEST(RandomRewardGenerator, HidesTheItemOfANodeButNotWhatIsBelow) {
  TestScripts scripts;
  scripts.Add({vexa::Module("test").Function("never", {}, {vexa::Return(0)})});
  ConfReward tree = Node(1);
  tree.condition = vexa::Reference("test", "never");
  tree.all = {Node(2)};
  Dice dice({});
  // Generate withholds just the item of the node, while GetAllUniqueItems stops at the failed
  // condition and lists nothing below it.
  EXPECT_THAT(Roll(tree, dice), ElementsAre(2));
  EXPECT_THAT(RewardUtils::GetAllUniqueItems(tree), IsEmpty());
}

TEST(RewardUtils, CountThePilesOfCoinsAndEveryBooster) {
  ConfReward coins = Node(std::uint32_t(EnumStock::MONEY)), boosters = Node(7);
  coins.amount = 500;
  boosters.amount = 3;
  boosters.times = 2;
  EXPECT_EQ(RewardUtils::GetMaxPossibleRewardsAmount(coins), 1);
  EXPECT_EQ(RewardUtils::GetMaxPossibleRewardsAmount(boosters), 6);
  ConfReward tree;
  tree.all = {coins};
  tree.one_of = {coins, boosters};
  // The coins in all count 1 and the best of one_of is 6 boosters, together 7; the two options are
  // not added up.
  EXPECT_EQ(RewardUtils::GetMaxPossibleRewardsAmount(tree), 7);
}

TEST(RandomSources, RepeatTheirDraws) {
  FixedRandom one(5), two(5);
  EngineRandom engine;
  const std::int32_t first = engine.GetRandomRange(0, 1000000);
  for (int i = 0; i < 5; ++i) {
    const std::int32_t drawn = one.GetRandomRange(0, 1000000);
    engine.GetRandomRange(0, 10);
    EXPECT_EQ(two.GetRandomRange(0, 1000000), drawn);
  }
  // Five draws have moved the seed from 5 to 10, the step that mystery boxes store in their limit.
  EXPECT_EQ(one.GetRandomSeed(), 10);
  engine.Reset();
  EXPECT_EQ(engine.GetRandomRange(0, 1000000), first);
}

}  // namespace
}  // namespace game

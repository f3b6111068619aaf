#include "match3/flow/level_economics.h"

#include <gtest/gtest.h>

#include "testing/board/test_levels.h"
#include "testing/test_groups.h"

namespace game {
namespace {

TEST(LevelEconomics, OfferToGoOnByStepAndTestGroup) {
  ProtoM3ContinueSpec spec;
  auto& offers = spec.offers.emplace_back().continue_offer;
  for (const std::int64_t price : {900, 1900, 2900}) offers.emplace_back().cost.amount = price;
  spec.offers.emplace_back();  // the second group has none of its own
  struct Case {
    std::int32_t group, continues;
    std::int64_t price;
    std::int32_t moves, step, reported_group;
  };
  for (const Case& c : {Case{-1, 0, 900, 0, 1, -1},
                        {0, 1, 1900, 0, 2, 0},
                        {0, 3, 2900, 0, 3, 0},
                        {1, 0, 500, 5, -1, -1},
                        {2, 0, 500, 5, -1, -1},
                        {2, 4, 900, 5, -1, -1}}) {
    const TestGroups group(c.group);
    const M3ContinueOffer offer = M3LevelEconomics(ProtoLevelSequence(), &group, &spec).GetContinueOffer(c.continues);
    EXPECT_EQ(offer.cost.amount, c.price) << c.group << " " << c.continues;
    EXPECT_EQ(offer.extra_moves, c.moves);
    EXPECT_EQ(offer.GetContinueStep(), c.step);
    EXPECT_EQ(offer.GetABGroupIndex(), c.reported_group);
  }
}

TEST(LevelEconomics, CountStarsOnlyWhereTheyComeFirst) {
  ProtoLevelSequence sequence;
  const auto pay = [&](M3LevelOfDifficulty difficulty, EnumStock item, std::int64_t amount) {
    auto& reward = sequence.reward_fixed.emplace_back();
    reward.difficulty = difficulty;
    reward.proto_id = item;
    reward.amount = amount;
  };
  pay(M3LevelOfDifficulty::Normal, EnumStock::MONEY, 7);
  pay(M3LevelOfDifficulty::Hard, EnumStock::M3_STAR, 2);
  const M3LevelEconomics economics(sequence, nullptr, nullptr);
  M3ConfLevel level;
  EXPECT_EQ(economics.GetRewardAmountStars(level), 0);
  level.difficulty = M3LevelOfDifficulty::Hard;
  EXPECT_EQ(economics.GetRewardAmountStars(level), 2);
}

TEST(LevelConductor, SendsThePlayerHomeAfterSomeLevels) {
  TestLevels levels(12, [](auto&, ConfigBundle& bundle) {
    M3ConfRules rules;
    rules.max_levels_in_row = 2;
    rules.min_level_for_btn_play_next = 10;
    bundle.Add("@m3/rules", rules);
  });
  M3LevelConductor& conductor = levels.main().conductor;
  levels.main().SetLevel(8);
  EXPECT_FALSE(conductor.CanStayInGameMode());
  levels.main().SetLevel(9);
  for (int played = 0; played < 2; ++played) {
    EXPECT_TRUE(conductor.CanStayInGameMode());
    conductor.IncAmountLevelsInRow();
  }
  EXPECT_FALSE(conductor.CanStayInGameMode());
  conductor.ResetAmountLevelsInRow();
  EXPECT_TRUE(conductor.CanStayInGameMode());
}

}  // namespace
}  // namespace game

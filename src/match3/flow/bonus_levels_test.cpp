#include "match3/flow/bonus_levels.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "match3/flow/level_sequence.h"
#include "match3/sim/spawning/random.h"
#include "records/match3/sequences.h"
#include "records/save/state.h"
#include "testing/board/test_levels.h"
#include "testing/test_groups.h"

namespace game {
namespace {

struct BonusEntry {
  std::uint32_t level, initial_order, min_level;
  std::uint32_t variant = 0;  // for players of a test
};

// A bonus is due at each of the main levels 2 to 21.
struct OfferedBonuses {
  explicit OfferedBonuses(const std::vector<BonusEntry>& entries, const ABTesting* tests = nullptr) {
    ConfM3BonusLevels conf;
    conf.enabled = true;
    for (std::uint32_t level = 1; level <= 20; ++level) conf.bonus_level_trigger.push_back(level);
    for (const BonusEntry& entry : entries) {
      ConfM3BonusLevel& level = conf.initial_levels.emplace_back();
      level.level = entry.level;
      level.initial_order = entry.initial_order;
      level.min_level = entry.min_level;
      if (entry.variant != 0) level.ab_test.emplace_back().ab_levels = {entry.variant};
    }
    levels.emplace(1, [&](ProtoLevelSequence&, ConfigBundle& bundle) {
      bundle.Add("@bonus_levels", conf);
      for (const BonusEntry& entry : entries) {
        M3ConfLevel variant;
        variant.id = entry.variant;
        if (variant.id != 0) bundle.Add("@variant", variant);
      }
    });
    bonus.emplace(levels->configs, std::make_unique<M3SimpleRandom>(), tests);
  }

  std::uint32_t Offer(std::uint32_t main_level) {
    if (!bonus->HasBonusOnLevel(main_level)) return 0;
    bonus->ActivateBonusLevel(bonus->GetBonusOnLevel(main_level), main_level);
    return bonus->sequence->GetCurrentLevelId();
  }
  std::vector<std::uint32_t> Win(std::uint32_t from, std::uint32_t to) {
    std::vector<std::uint32_t> won;
    for (std::uint32_t main_level = from; main_level <= to; ++main_level) {
      won.push_back(Offer(main_level));
      bonus->CompleteBonusLevel();
    }
    return won;
  }

  std::optional<TestLevels> levels;
  std::optional<BonusLevels> bonus;
};

TEST(BonusLevels, ComeInTheirOrderAndThenRoundAfterRound) {
  OfferedBonuses levels({{101, 2, 0}, {102, 1, 99}, {103, 4, 0}, {104, 0, 1}, {105, 0, 1}, {106, 0, 8}});
  EXPECT_THAT(levels.Win(2, 3), testing::ElementsAre(102, 101));
  EXPECT_THAT(levels.Win(4, 5), testing::UnorderedElementsAre(104, 105));
  EXPECT_THAT(levels.Win(6, 7), testing::UnorderedElementsAre(104, 105));
  EXPECT_EQ(levels.Offer(8), 106u);
  EXPECT_EQ(levels.Offer(22), 0u);
}

TEST(BonusLevels, AreOfferedUntilWonAndNeverWhereNoneIsLeft) {
  OfferedBonuses levels({{101, 1, 0}, {102, 2, 0}});
  EXPECT_EQ(levels.Offer(2), 101u);
  EXPECT_EQ(levels.Offer(2), 101u);
  levels.bonus->CompleteBonusLevel();
  EXPECT_EQ(levels.Offer(2), 0u);
  EXPECT_THAT(levels.Win(3, 4), testing::ElementsAre(102, 0));
}

TEST(BonusLevels, ComeInTheVariantThatATestGivesThePlayer) {
  const TestGroups tests(1);
  OfferedBonuses levels({{101, 1, 0}, {102, 2, 0, 202}}, &tests);
  EXPECT_EQ(levels.Offer(2), 101u);
  levels.bonus->CompleteBonusLevel();
  EXPECT_EQ(levels.Offer(3), 202u);
  EXPECT_EQ(levels.Offer(3), 202u);
}

}  // namespace
}  // namespace game

#include "match3/flow/level_sequence.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "match3/session/game_session.h"
#include "records/save/state.h"
#include "testing/board/test_levels.h"
#include "testing/test_groups.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::Pair;

TEST(LevelSequence, EndsAfterItsLastLevelOrBeginsAgain) {
  TestLevels once, cycle(3, [](ProtoLevelSequence&main, auto&) { main.cycle_through_levels = true; });
  for (TestLevels* levels : {&once, &cycle}) levels->main().SetLevel(2);
  once.main().NextLevel();
  cycle.main().NextLevel();
  EXPECT_TRUE(once.main().IsComplete());
  EXPECT_EQ(once.main().GetCurrentLevelIndexSafe(), 2);
  EXPECT_EQ(once.main().GetCurrentLevelNum(), 3u);
  EXPECT_FALSE(cycle.main().IsComplete());
  EXPECT_EQ(cycle.main().GetLevelNumber(), 1u);
}

TEST(LevelSequence, CostsLivesPastItsOwnListToo) {
  struct TwoMore final : ILevelsIterator {
    void Init(const ProtoLevelSequence&) override {}
    std::int32_t GetCount() override { return 3; }
    const ConfM3LevelSequenceEntry& GetAt(std::int32_t) override { return mixed_in; }
    ConfM3LevelSequenceEntry mixed_in;
  };
  TestLevels levels(1, [](ProtoLevelSequence& main, auto&) { main.levels[0].lives_cost = 2; });
  auto more = std::make_unique<TwoMore>();
  more->mixed_in.lives_cost = 1;
  levels.main().SetLevelsIterator(std::move(more));
  for (const std::int64_t cost : {2, 1, 1, 0}) {
    EXPECT_EQ(levels.main().GetCurrentLevelLivesCost().amount, cost) << levels.main().GetLevelNumber();
    levels.main().NextLevel();
  }
}

TEST(LevelSequence, ForgetsTheAttemptsWithTheLevel) {
  TestLevels levels;
  LevelSequence& main = levels.main();
  std::vector<std::pair<std::int32_t, std::int32_t>> changes;
  main.OnLevelChange.Add([&](std::int32_t from, std::int32_t to) { changes.emplace_back(from, to); });
  main.ReportLevelStart(10);
  main.IncCurrentLevelAttempt();
  main.IncLossStreak();
  const AnalyticsM3Level profile = main.GetCurrentLevelProfile();
  EXPECT_EQ(profile.attempt, 2u);
  EXPECT_EQ(profile.start, levels.now);
  EXPECT_EQ(profile.seed, 10);

  main.SetCurrentLevelIndex(0);
  EXPECT_EQ(main.GetLossStreak(), 1u);
  main.NextLevel();
  EXPECT_EQ(main.GetCurrentLevelAttempt() + main.GetLossStreak() + main.GetCurrentLevelStartStamp(), 0u);
  EXPECT_THAT(changes, ElementsAre(Pair(0, 1)));
}

TEST(LevelSequence, ReportsASeedThatTheLevelHas) {
  M3ConfLevel level;
  level.rseeds = {5, 6};
  EXPECT_EQ(LevelSequence::CheckLevelSeed(&level, 6, 5), 6);
  EXPECT_EQ(LevelSequence::CheckLevelSeed(&level, 7, 6), 6);
  EXPECT_EQ(LevelSequence::CheckLevelSeed(&level, 7, 8), 5);
  EXPECT_EQ(LevelSequence::CheckLevelSeed(nullptr, 7, 8), 7);
}

TEST(LevelSequenceManager, KeepsThePlayersPlaces) {
  TestLevels levels;
  levels.main().SetLevel(1);
  levels.main().ReportLevelStart(20);
  levels.main().IncCurrentLevelAttempt();
  levels.main().IncLossStreak();
  DataGame state;
  levels.manager.Save(state);
  state.levels.emplace_back().level_sequence_proto_id = 12345;  // a sequence that is gone

  TestLevels later;
  later.manager.Load(state);
  EXPECT_EQ(later.manager.GetCurrentLevelNumber(), 2u);
  EXPECT_EQ(later.main().GetCurrentLevelAttempt(), 1u);
  EXPECT_EQ(later.main().last_seed, 20);
  EXPECT_TRUE(later.main().has_started);
  EXPECT_EQ(later.main().GetLossStreak(), 0u);

  state.levels.front().level_sequence_proto_id = 54321;  // an update has put the main sequence in its place
  TestLevels replaced;
  replaced.manager.Load(state);
  EXPECT_EQ(replaced.manager.GetCurrentLevelNumber(), 2u);
}

TEST(LevelSequenceManager, MovesThePlayerToTheSequenceOfTheTestGroup) {
  constexpr const char *TEST_NAME = "@ab_tests/levels", *OTHER = "@m3/sequences/other";
  TestLevels levels(3, [](ProtoLevelSequence& main, ConfigBundle& bundle) {
    ProtoLevelSequence other = main;
    bundle.Add(OTHER, other);
    ConfABTestM3Sequence test;
    test.groups_count = 2;
    test.groups.resize(2);
    test.groups[1].sequence = Configs::ID(OTHER);
    test.groups[1].audience = EnumM3SeqABTestAudienceTag(1);
    bundle.Add(TEST_NAME, test);
  });
  const ABTesting::ABTest test{TEST_NAME, &levels.configs.Get<ConfABTest>(TEST_NAME)};
  TestGroups groups(1);
  LevelSequenceManager manager(
      levels.configs, [] { return 0u; }, groups, levels.remote);
  manager.Setup(levels.spec);
  manager.FindMainSequence()->SetLevel(1);
  manager.FindMainSequence()->has_started = true;
  DataGame state;
  manager.Save(state);
  manager.SetMainSequenceABTest(test);
  LevelSequence* main = manager.GetMainSequence();
  EXPECT_EQ(main->id, Configs::ID(OTHER));
  EXPECT_EQ(main->GetCurrentLevelIndex(), 1);
  EXPECT_TRUE(main->is_main);
  EXPECT_FALSE(manager.FindById(Configs::ID(TestLevels::MAIN))->is_main);

  // The test may also begin while the game is closed, or be over after another level.
  for (const bool is_running : {true, false}) {
    LevelSequenceManager later(
        levels.configs, [] { return 0u; }, groups, levels.remote);
    if (is_running) later.SetMainSequenceABTest(test);
    later.Load(state);
    later.Setup(levels.spec);
    EXPECT_EQ(later.FindMainSequence()->id, Configs::ID(is_running ? OTHER : TestLevels::MAIN));
    EXPECT_EQ(later.FindMainSequence()->GetCurrentLevelIndex(), is_running ? 1 : 2);
    later.FindMainSequence()->SetLevel(2);
    later.Save(state);
  }
}

TEST(LevelSequenceManager, OffersAPlaytestWhileItLasts) {
  constexpr const char *PLAYTEST = "@m3/sequences/playtest", *OTHER = "@m3/sequences/other";
  TestLevels levels(1, [](ProtoLevelSequence& main, ConfigBundle& bundle) {
    ProtoLevelSequence playtest = main, other = main;
    bundle.Add(PLAYTEST, playtest);
    bundle.Add(OTHER, other);
  });
  ConfM3LevelsPlaytest& playtest = levels.spec.playtests.emplace_back();
  playtest.level_sequence = Configs::ID(PLAYTEST);
  playtest.time_stamp_since = 1001;
  playtest.time_stamp_until = 1002;
  levels.manager.Refresh();
  for (const auto& [now, offered] : {std::pair{1000u, false}, {1001u, true}, {1002u, true}, {1003u, false}}) {
    levels.now = now;
    EXPECT_EQ(levels.manager.GetMostRelevantPlaytestSequence() != nullptr, offered) << now;
  }
  levels.now = 1001;
  levels.manager.FindById(playtest.level_sequence)->NextLevel();
  EXPECT_EQ(levels.manager.GetMostRelevantPlaytestSequence(), nullptr);

  levels.spec.playtests = {playtest, playtest};
  levels.spec.playtests[1].level_sequence = Configs::ID(OTHER);
  DataGame sorted_by_servers;
  for (const char* name : {OTHER, PLAYTEST})
    sorted_by_servers.levels.emplace_back().level_sequence_proto_id = Configs::ID(name);
  LevelSequenceManager restored(
      levels.configs, [] { return 1001u; }, levels.groups, levels.remote);
  restored.Load(sorted_by_servers);
  restored.Setup(levels.spec);
  EXPECT_EQ(restored.GetMostRelevantPlaytestSequence(), restored.FindById(Configs::ID(PLAYTEST)));
}

}  // namespace
}  // namespace game

#include "progression/global_quests/global_quest_system.h"

#include <gtest/gtest.h>

#include "common/in_game_events.h"
#include "common/side_activities.h"
#include "core/coding/stream.h"
#include "progression/global_quests/task_generator.h"
#include "records/save/state.h"
#include "save/config_bundle.h"
#include "testing/game/played_game.h"
#include "testing/game/updates.h"

namespace game {
namespace {

ConfGlobalQuestTask QuestTaskOf(std::uint32_t id, EnumGlobalQuestTaskKind kind, std::uint32_t amount) {
  ConfGlobalQuestTask task;
  task.id = id;
  task.kind = kind;
  task.amount = amount;
  task.task_pool = Configs::ID("@pool");
  return task;
}

// Three quests of one task each, and a pool of a red, a blue and a weightless task. Tests change the records.
class GlobalQuestsTest : public testing::Test {
 protected:
  GlobalQuestsTest() {
    ConfigBundle bundle;
    ConfGlobalQuestSequence chain;
    for (const char* name : {"@a", "@b", "@c"}) {
      ConfGlobalQuest quest;
      quest.tasks = {QuestTaskOf(1, EnumGlobalQuestTaskKind::M3WinLevel, 4)};
      bundle.Add(name, quest);
      chain.quests.push_back(quest.id);
    }
    bundle.Add("@chain", chain);
    ConfGlobalQuestTaskGeneratorRules rules;
    rules.unique_task_tags_in_quests = {Configs::ID("@a")};
    bundle.Add("@rules", rules);
    ConfGlobalQuestTaskPool pool;
    pool.generator_rules = rules.id;
    for (std::uint32_t id = 1; id <= 3; ++id) {
      ConfGlobalQuestTaskSpec& spec = pool.tasks.emplace_back();
      spec.id = spec.amount = id;
      spec.p = id < 3;
      spec.tags = {EnumGlobalQuestTaskTag(id)};
      spec.__title = {"Chips: {0}", "5"};
    }
    bundle.Add("@pool", pool);
    ConfGlobalQuestTaskTracker tracker;
    tracker.m3_tracker_spec.progress_multiplier.emplace_back().multiplier = 2.5f;
    bundle.Add("@tracker", tracker);
    configs.Load(std::make_unique<MemoryStream>(bundle.Write(1)));
    Conf("@a").auto_start = true;
  }

  ConfGlobalQuest& Conf(const char* name) { return configs.Get<ConfGlobalQuest>(std::string_view(name)); }
  GlobalQuest& Named(const char* name) { return system->GetQuestById(Configs::ID(name)); }
  std::unique_ptr<GlobalQuestSystem> MakeSystem() {
    return std::make_unique<GlobalQuestSystem>(
        events, configs, [this] { return now; },
        [this](const ConfGlobalQuestTaskPool& pool) {
          return GlobalQuestTaskGenerator::Create(pool, configs, *system, nullptr);
        });
  }
  void Relaunch() {
    DataGame state;
    if (system) system->Save(state);
    system = MakeSystem();
    system->Load(state);
    system->Tick();
  }
  static void CompleteAndSee(GlobalQuestTask& task) {
    task.TrackAction(100, 0);
    task.SetLastSeenProgress(100);
  }

  Configs configs;
  InGameEvents events;
  std::uint32_t now = 1000;
  std::unique_ptr<GlobalQuestSystem> system;
};

TEST_F(GlobalQuestsTest, FinishesWaitsToBeSeenAndRestartsAfterItsInterval) {
  Conf("@a").can_be_restarted = true;
  Conf("@a").restart_interval = 60;
  Relaunch();
  Named("@a").tasks.at(0)->TrackAction(1, 2);
  Relaunch();
  EXPECT_EQ(Named("@a").tasks.at(0)->GetProgress(), 3u);
  EXPECT_EQ(Named("@a").tasks.at(0)->GetNotifyProgress(), 0u);

  std::string heard;
  system->OnQuestFinished.Add([&](GlobalQuest&) { heard += "finished "; });
  system->OnQuestTaskLastSeenProgressChanged.Add(
      [&](GlobalQuest&, GlobalQuestTask& task) { heard += std::to_string(task.GetLastSeenProgress()); });
  system->OnQuestSeenFinished.Add([&](GlobalQuest&) { heard += " seen"; });
  system->OnQuestReactivated.Add([&](GlobalQuest&) { heard += " again"; });
  CompleteAndSee(*Named("@a").tasks.at(0));
  now += 59;
  system->Tick();
  EXPECT_EQ(heard, "finished 4 seen");
  now += 1;
  system->Tick();
  EXPECT_EQ(heard, "finished 4 seen again");
  EXPECT_FALSE(Named("@a").IsSeenReactivated());
}

TEST_F(GlobalQuestsTest, BeginsWhatIsAskedForAlsoAfterAReset) {
  Relaunch();
  for (int season = 0; season < 2; ++season) {
    EXPECT_TRUE(system->GetQuestById(Configs::ID("@b"), true).IsActive());
    system->ResetQuest(Configs::ID("@b"));
  }
}

TEST_F(GlobalQuestsTest, ASequenceMovesOnOnceForEachQuestHoweverOftenItIsLoaded) {
  for (const char* name : {"@a", "@b", "@c"}) {
    Conf(name).auto_start = Conf(name).can_be_restarted = true;
    Conf(name).quest_sequence = Configs::ID("@chain");
  }
  Relaunch();
  CompleteAndSee(*Named("@a").tasks.at(0));
  for (int i = 0; i < 3; ++i) {
    Relaunch();
    EXPECT_TRUE(Named("@a").IsSeenFinished() && Named("@b").IsActive() && Named("@c").IsInactive());
  }
  system->ResetQuestSequence(Configs::ID("@chain"));
  system->Tick();
  EXPECT_TRUE(Named("@a").IsActive() && Named("@b").IsInactive());
}

TEST_F(GlobalQuestsTest, AnUpdateCostsNeitherTheChainNorAReward) {
  for (const char* name : {"@a", "@b", "@c"}) {
    Conf(name).auto_start = true;
    Conf(name).quest_sequence = Configs::ID("@chain");
  }
  Relaunch();
  Named("@a").tasks.at(0)->TrackAction(3, 0);
  Named("@a").tasks.at(0)->SetLastSeenProgress(3);
  Conf("@a").tasks.at(0).amount = 3;
  auto& chain = configs.Get<ConfGlobalQuestSequence>("@chain").quests;
  chain.erase(chain.begin() + 1);
  Relaunch();
  EXPECT_TRUE(Named("@a").HasNotSeenCompleteTasks()) << "the player is paid when they see it";
  Named("@a").tasks.at(0)->SetLastSeenProgress(3);
  Relaunch();
  EXPECT_TRUE(Named("@c").IsActive());
  Relaunch();
  EXPECT_TRUE(Named("@c").IsActive());
}

TEST_F(GlobalQuestsTest, AChainKeepsTheQuestThatRunsWhereverAnUpdateMovesIt) {
  for (const char* name : {"@a", "@b", "@c"}) {
    Conf(name).auto_start = true;
    Conf(name).quest_sequence = Configs::ID("@chain");
  }
  Relaunch();
  CompleteAndSee(*Named("@a").tasks.at(0));
  Relaunch();
  auto& chain = configs.Get<ConfGlobalQuestSequence>("@chain").quests;
  const std::vector<std::uint32_t> usual = chain;
  for (const auto& changed : {std::vector{usual[1], usual[2]}, {usual[2], usual[0], usual[1]}}) {
    chain = changed;
    Relaunch();
    EXPECT_EQ(system->GetQuestSequenceById(Configs::ID("@chain")).GetCurrentQuestId(), usual[1]);
    EXPECT_TRUE(Named("@b").IsActive() && Named("@c").IsInactive());
  }
}

TEST_F(GlobalQuestsTest, ATaskThatAnUpdateHasShortenedIsPaidOnce) {
  Conf("@a").can_be_restarted = true;
  Conf("@a").tasks.push_back(QuestTaskOf(2, EnumGlobalQuestTaskKind::M3WinLevel, 9));
  Relaunch();
  for (const auto& task : std::vector(Named("@a").tasks)) CompleteAndSee(*task);
  Relaunch();
  ASSERT_TRUE(Named("@a").IsActive()) << "it has begun anew";
  Named("@a").tasks.at(0)->TrackAction(3, 0);
  Named("@a").tasks.at(0)->SetLastSeenProgress(3);
  Conf("@a").tasks.at(0).amount = 3;
  Relaunch();
  EXPECT_TRUE(Named("@a").HasNotSeenCompleteTasks()) << "the player is paid when they see it";
  Named("@a").tasks.at(0)->SetLastSeenProgress(3);
  Relaunch();
  EXPECT_FALSE(Named("@a").HasNotSeenCompleteTasks());
}

TEST_F(GlobalQuestsTest, ATaskThatComesAgainSinceAnUpdateIsPaidFirst) {
  Relaunch();
  Named("@a").tasks.at(0)->TrackAction(4, 0);
  Conf("@a").regen_interval = 10;
  Relaunch();
  ASSERT_TRUE(Named("@a").HasNotSeenCompleteTasks()) << "the player is paid when they see it";
  Named("@a").tasks.at(0)->SetLastSeenProgress(4);
  system->Tick();
  EXPECT_EQ(Named("@a").GetCompleteTasksCount(), 0);
}

TEST_F(GlobalQuestsTest, SpoilsNeitherByAClockSetBackNorBeforeItsTasksAreSeen) {
  Conf("@a").duration = 100;
  Conf("@a").tasks.push_back(QuestTaskOf(2, EnumGlobalQuestTaskKind::M3WinLevel, 9));
  Relaunch();
  now = 500;
  system->Tick();
  Named("@a").tasks.at(0)->TrackAction(4, 0);
  now = 2000;
  system->Tick();
  EXPECT_TRUE(Named("@a").IsActive());
  Named("@a").tasks.at(0)->SetLastSeenProgress(4);
  system->Tick();
  EXPECT_TRUE(Named("@a").IsSpoiled());
}

TEST_F(GlobalQuestsTest, FollowAClockThatIsSetBack) {
  Conf("@a").can_be_restarted = Conf("@b").auto_start = true;
  Conf("@a").restart_interval = Conf("@b").regen_interval = 60;
  now = 1'000'000;
  Relaunch();
  for (const char* name : {"@a", "@b"}) CompleteAndSee(*Named(name).tasks.at(0));
  system->Tick();
  for (now = 1000; now <= 1060; now += 60) system->Tick();
  EXPECT_TRUE(Named("@a").IsActive());
  EXPECT_EQ(Named("@b").GetCompleteTasksCount(), 0);
}

TEST_F(GlobalQuestsTest, RolledTasksKeepTheirTagsApartAndAreReplacedOnceSeen) {
  Conf("@a").regen_interval = 10;
  Conf("@a").tasks = {QuestTaskOf(1, EnumGlobalQuestTaskKind::Autogenerated, 0)};
  Relaunch();
  for (int round = 0; round < 4; ++round) {
    const std::uint32_t rolled = Named("@a").tasks.at(0)->GetGeneratedId();
    EXPECT_EQ(Named("@a").tasks.at(0)->conf.__title.size(), 2u) << "its card would have no title";
    Named("@a").tasks.at(0)->TrackAction(100, 0);
    now += 10;
    Relaunch();
    EXPECT_EQ(Named("@a").tasks.at(0)->GetGeneratedId(), rolled) << "not seen yet";
    Named("@a").tasks.at(0)->SetLastSeenProgress(100);
    system->Tick();
    EXPECT_EQ(Named("@a").tasks.at(0)->GetGeneratedId(), 3 - rolled);
    EXPECT_FALSE(Named("@a").IsWaitForRegen());
  }
}

TEST_F(GlobalQuestsTest, APoolThatYieldsNothingMakesNoTask) {
  Conf("@a").tasks.clear();
  for (std::uint32_t id = 1; id <= 3; ++id)
    Conf("@a").tasks.push_back(QuestTaskOf(id, EnumGlobalQuestTaskKind::Autogenerated, 0));
  Relaunch();
  EXPECT_EQ(Named("@a").GetTasksCount(), 2);
}

TEST_F(GlobalQuestsTest, AQuestBeginsOnceItsPoolYieldsATask) {
  configs.Get<ConfGlobalQuestTaskGeneratorRules>("@rules").unique_task_tags_in_quests = {Configs::ID("@b")};
  Conf("@a").tasks = {QuestTaskOf(1, EnumGlobalQuestTaskKind::Autogenerated, 0)};
  Conf("@b").tasks = {Conf("@a").tasks.front(), QuestTaskOf(2, EnumGlobalQuestTaskKind::Autogenerated, 0)};
  Conf("@a").auto_start = false;
  Conf("@b").auto_start = true;
  Relaunch();
  Conf("@a").auto_start = true;
  for (int start = 0; start < 2; ++start) Relaunch();
  EXPECT_TRUE(Named("@a").IsInactive());
  for (const auto& task : std::vector(Named("@b").tasks)) CompleteAndSee(*task);
  system->Tick();
  EXPECT_EQ(Named("@a").GetTasksCount(), 1);
}

TEST_F(GlobalQuestsTest, RolledTasksComeAgainWhereTheirPoolHasNoOthers) {
  Conf("@a").regen_interval = 10;
  Conf("@a").tasks = {QuestTaskOf(1, EnumGlobalQuestTaskKind::Autogenerated, 0),
                      QuestTaskOf(2, EnumGlobalQuestTaskKind::Autogenerated, 0)};
  Relaunch();
  for (const auto& task : std::vector(Named("@a").tasks)) CompleteAndSee(*task);
  now += 10;
  system->Tick();
  EXPECT_EQ(Named("@a").GetTasksCount(), 2);
  EXPECT_EQ(Named("@a").GetCompleteTasksCount(), 0);
}

TEST_F(GlobalQuestsTest, ATaskThatCountsNothingIsNeverComplete) {
  Conf("@a").tasks = {QuestTaskOf(1, EnumGlobalQuestTaskKind::NoAction, 0)};
  Relaunch();
  Relaunch();
  EXPECT_TRUE(Named("@a").IsActive());
}

TEST_F(GlobalQuestsTest, CountsWonLevelsAloneAndOnceAfterAReset) {
  Conf("@a").tracker_id = Configs::ID("@tracker");
  Conf("@a").tasks.push_back(QuestTaskOf(2, EnumGlobalQuestTaskKind::M3KillChip, 500));
  for (const char* colour : {"red", "green", "blue", "yellow", "pink"})
    Conf("@a").tasks[1].args.push_back(std::string("@m3/chips/") + colour);
  PlayedGame game({.level = 2, .knows_everything = true});
  Relaunch();
  system->ResetQuest(Configs::ID("@a"));
  system->Tick();
  const auto tasks = Named("@a").tasks;
  const auto replaced = std::move(game.root().global_quests);  // the save still knows it
  game.root().global_quests = std::move(system);
  game.root().side_activities->Add(MakeSideActivity(*game.root().global_quests));

  game.LoseLevel();
  EXPECT_EQ(tasks[0]->GetCumulativeProgress() + tasks[1]->GetCumulativeProgress(), 0u);
  game.WinLevel();
  EXPECT_EQ(tasks[0]->GetProgress(), 1u);
  EXPECT_EQ(tasks[0]->GetBonusProgress(), 1u) << "2.5 is rounded to the even";
  EXPECT_GE(tasks[1]->GetProgress(), 3u);
  game.Quit();
}

// What a release has dropped waits in the save, beside what comes after it.
TEST(SampleQuests, KeepTheirProgressBesideThatOfDroppedOnes) {
  PlayedGame game({.level = 50, .knows_everything = true});
  game.ComeHome();
  for (const char* dropped : {"@gvnt/pirate21/quest/levels_1", "@gvnt/pirate21/quest/chips_1"})
    G::self->global_quests->GetQuestById(Configs::ID(dropped), true);
  game.update = [](Configs& configs) { TakeAwayNamed<ConfGlobalQuest>(configs, "@gvnt/pirate21/quest"); };
  game.Restart();
  const auto progress = [] {
    std::vector<std::uint32_t> all;
    for (const auto& task : G::self->global_quests->GetQuestById(Configs::ID("@season/tasks/daily"), true).tasks)
      all.push_back(task->GetCumulativeProgress());
    return all;
  };
  EXPECT_EQ(progress(), std::vector<std::uint32_t>(3, 0));
  G::self->global_quests->GetQuestById(Configs::ID("@season/tasks/daily"))
      .TrackAction(2, 0, [](const GlobalQuestTask&) { return true; });
  game.Restart();
  EXPECT_EQ(progress(), std::vector<std::uint32_t>(3, 2));
}

}  // namespace

}  // namespace game

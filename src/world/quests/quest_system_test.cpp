#include "world/quests/quest_system.h"

#include <gtest/gtest.h>

#include "core/text/format.h"
#include "engine/base/engine_ns.h"
#include "engine/base/error.h"
#include "save/version_upgrades.h"
#include "testing/game/tale.h"
#include "world/story/story_migration.h"

namespace game {
namespace {

using TaskStatus = QuestPendingTaskEnvironment::Status;

TEST(QuestSystem, RunsBranchesSideBySideAndWaitsAtTheirJunction) {
  Tale tale({"1 entry>2 | 2 a*2>3,4 | 3 b>5 | 4 c>6 | 5 cut>6 | 6 junction d>9 | 9 end"});
  tale.Start();
  EXPECT_EQ(tale.TakeEvents(), "PackStarted 1; NodeReached 1; NodeReached a; QuestAdded a; ");
  tale.Do("a");
  EXPECT_EQ(tale.Active(), "a b c") << "what a task leads to starts while its quest goes on";
  tale.Do("c");
  EXPECT_EQ(tale.Active(), "a b") << "the junction looks through the node that only plays a cutscene";
  EXPECT_TRUE(tale.quests->JunctionIsPending(tale.quests->GetCurrentPack()->GetNode(6)));
  tale.Do("a");
  tale.Do("b");
  EXPECT_EQ(tale.Active(), "d");
  tale.TakeEvents();
  tale.Do("d");
  EXPECT_EQ(tale.TakeEvents(), "TaskComplete d; QuestComplete d; NodeReached 9; PackComplete 9; ");
  EXPECT_EQ(tale.inventory.GetTotalAmount(EnumStock::M3_STAR), 95);
  EXPECT_EQ(tale.quests->GetCurrentlyCompleteTasksCount(), tale.quests->GetCurrentPack()->estimated_max_tasks_count);
}

TEST(QuestSystem, FollowsThePlayersChoiceAndCountsTheLongerAlternative) {
  for (const auto& [choice, active] : {std::pair{7, "short"}, {8, "long"}, {0, ""}}) {
    Tale tale({"1 entry a>0/7:2>0/8:3 | 2 short*3 | 3 long*5 | 9 end"});
    tale.Start();
    tale.Do("a", std::uint32_t(choice));
    EXPECT_EQ(tale.Active(), active);
    EXPECT_EQ(tale.quests->GetCurrentPack()->estimated_max_tasks_count, 6);
    EXPECT_EQ(tale.diagnostics.find("no active quests") != std::string::npos, choice == 0);
  }
}

TEST(QuestSystem, CountsTheTasksOnTheLongestWay) {
  for (const auto& [chapter, tasks] : {
           std::pair{"1 entry a*2>0:2>1:3 | 2 b>4 | 3 c>4 | 4 junction d*3>9 | 9 end", 7},
           {"1 entry a>0/7:2>0/8:3 | 2 b>4 | 3 c*3>4 | 4 d*3>9 | 9 end", 7},
           {"1 entry a>2,3 | 2 b>0/7:4>0/8:5 | 3 c>9 | 4 d>6 | 5 e*3>6 | 6 f*3>9 | 9 end", 9},
       }) {
    Tale tale({chapter});
    tale.Start();
    EXPECT_EQ(tale.quests->GetCurrentPack()->estimated_max_tasks_count, tasks) << chapter;
  }
}

// There are 3^40 ways through this chapter.
TEST(QuestSystem, IsNotLostAmongTheWaysThroughAChapterOfChoices) {
  std::string chapter = "1 entry a>0/7:2>0/8:3 | 2 b>4 | 3 c>4 | 4 junction d>10";
  for (int i = 10; i < 50; ++i) chapter += Format(" | {0} q{0}>0/1:{1}>0/2:{1}>{1}", {i, i + 1});
  Tale tale({chapter + " | 50 end"});
  tale.Start();
  tale.Do("a", 7);
  tale.Do("b");
  tale.Do("d");
  for (int i = 10; i < 49; ++i) tale.Do("q" + std::to_string(i), 1);
  EXPECT_EQ(tale.quests->GetLastCompletedNodes().size(), 1u);
  Tale upgraded({chapter + " | 50 end"});
  upgraded.Start(tale.Saved());
  int scenes = 0;
  StoryMigrationAllNodes(*upgraded.story, std::make_unique<RunUpgrade>(), [&](std::uint32_t) { ++scenes; }).Apply();
  EXPECT_EQ(scenes, 2 * 42 + 1);
  EXPECT_EQ(upgraded.quests->RewindPackToNode(0, 49, false, 0).back()->owner_node->id(), 1u);
  EXPECT_EQ(upgraded.Active(), "q49");
}

TEST(QuestSystem, ReachesASceneOnceHoweverManyTasksFollow) {
  Tale tale({"1 entry a*2>0:5 | 5 cut>2 | 2 b>9 | 9 end"});
  tale.Start();
  tale.Do("a");
  EXPECT_NE(tale.TakeEvents().find("NodeReached 5"), std::string::npos);
  tale.Do("a");
  EXPECT_EQ(tale.TakeEvents(), "TaskComplete a; QuestComplete a; ");
}

TEST(QuestSystem, WaitsForNoBranchByWhichNothingComes) {
  for (const char* chapter : {
           "1 entry a>0/7:2>0/8:3 | 2 b>9 | 3 c>9 | 9 end",
           "1 entry a>0/7:2>0/8:3 | 2 b>5 | 3 c*2>1:4 | 4 d>5 | 5 junction>9 | 9 end",
           "1 entry a>2 | 2>3 | 3 junction b>9 | 9 end",
           "1 entry>2 | 2 a>3 | 3 b>4 | 4>9 | 9 end",
       }) {
    Tale tale({chapter, "1 entry next>9 | 9 end"});
    tale.Start();
    tale.Do("a", 7);
    EXPECT_EQ(tale.Active(), "b") << chapter;
    tale.Do("b");
    EXPECT_EQ(tale.Active(), "next") << chapter;
  }
}

TEST(QuestSystem, GoesOnAtAJunctionThatTheLastBranchLeadsPast) {
  for (const char* chapter : {
           "1 entry a>2,3 | 2 b>5 | 3 c>0/7:9>0/8:5 | 5 junction d>9 | 9 end",
           "1 entry a>2,3 | 2 b>4 | 3 c>0/7:9>0/8:5 | 4 cut>5 | 5 junction>6 | 6 d>9 | 9 end",
       }) {
    Tale tale({chapter});
    tale.Start();
    tale.Do("a");
    tale.Do("b");
    tale.Do("c", 7);
    EXPECT_EQ(tale.Active(), "d") << chapter;
    tale.TakeEvents();
    tale.Do("d");
    EXPECT_EQ(tale.TakeEvents(), "TaskComplete d; QuestComplete d; NodeReached 9; PackComplete 9; ");
  }
}

TEST(QuestSystem, GoesOnByAnotherWayWhenAnUpdateHasClosedTheChosenOne) {
  Tale before({"1 entry a>0/7:2>0/8:3 | 2 b>4 | 3 c>4 | 4 d>9 | 9 end"});
  before.Start();
  before.Do("a", 7);
  Tale after({"1 entry a>0/8:3 | 3 c>4 | 4 d>9 | 9 end"});
  after.Start(before.Saved());
  EXPECT_EQ(after.Active(), "c");
}

TEST(QuestSystem, KnowsTheChoicesThatLeadOn) {
  Tale tale({"1 entry a*2>0/7:2>0/8:3 | 2 b | 3 c | 9 end"});
  tale.Start();
  const auto choice_for = [&](std::uint32_t choice) { return tale.quests->ChoiceWithAWay(tale.Get("a"), choice); };
  for (const auto& [chosen, taken] : {std::pair{7, 7}, {8, 8}, {9, 7}, {0, 7}})
    EXPECT_EQ(choice_for(std::uint32_t(chosen)), std::uint32_t(taken));
  tale.Do("a", 7);
  EXPECT_EQ(choice_for(9), 9u) << "the second task decides nothing";

  Tale with_side_quest({"1 entry a*2>0/7:3>1:2 | 2 b>9 | 3 c>9 | 9 end"});
  with_side_quest.Start();
  EXPECT_EQ(with_side_quest.quests->ChoiceWithAWay(with_side_quest.Get("a"), 8), 8u) << "the next task leads on";
}

TEST(QuestSystem, EndsOneChapterWhenTwoWaysLeadToItsEnd) {
  Tale tale({"1 entry a>0/7:9>9 | 9 end", "1 entry b>9 | 9 end", "1 entry c>9 | 9 end"});
  tale.Start();
  tale.Do("a", 7);
  EXPECT_EQ(tale.story->current_chapter_id, Tale::ChapterId(1));
  EXPECT_EQ(tale.Active(), "b");
}

TEST(QuestSystem, EndsAChapterOnceNoBranchIsOpen) {
  for (const auto& [chapter, tasks] : {std::pair{"1 entry a>2,3 | 2 b>3 | 3 c>9 | 9 end", "ac"},
                                       {"1 entry a*2>0:3>1:2 | 2 b>3 | 3 c>9 | 9 end", "aca"}}) {
    Tale tale({chapter, "1 entry next>9 | 9 end"});
    tale.Start();
    for (const char task : std::string(tasks)) tale.Do({task});
    EXPECT_EQ(tale.Active(), "b") << chapter;
    tale.Do("b");
    EXPECT_EQ(tale.Active(), "next") << chapter;
  }
}

TEST(QuestSystem, GoesOnWhereASuspendedChapterWasLeft) {
  Tale tale({"1 entry a*2>2 | 2 b>3 | 3 c>9 | 9 end", "1 entry other>9 | 9 end"});
  tale.Start();
  tale.Do("a");
  tale.Do("b");
  for (const int chapter : {1, 0})
    tale.quests->StartPack(tale.configs.Get<ProtoStoryChapter>(Tale::ChapterId(chapter)));
  EXPECT_EQ(tale.Active(), "a c");
}

TEST(QuestSystem, CompletesTheTaskThatAnEventIsMeantFor) {
  Tale tale({"1 entry>2,3 | 2 sofa>9 | 3 rug>9 | 9 end"});
  ConfQuestTaskActions actions;
  actions.actions.emplace_back().action.complete = EnumInGameEvent::DecorSelected;
  actions.actions[0].action.cancel = EnumInGameEvent::DecorSelectionCancelled;
  QuestTask::InitActionMapping(actions);
  tale.configs.Get<ProtoQuest>("@quest/sofa").tasks[0].action.arg = 11;
  tale.configs.Get<ProtoQuest>("@quest/rug").tasks[0].action.arg = 12;
  tale.Start();
  tale.TakeEvents();

  tale.in_game_events.Fire(EnumInGameEvent::DecorSelected, 2, 13);
  tale.in_game_events.Fire(EnumInGameEvent::DecorSelectionCancelled);
  EXPECT_EQ(tale.TakeEvents(), "TaskInterrupted 0; TaskInterrupted 0; ");
  tale.in_game_events.Fire(EnumInGameEvent::DecorSelected, 2, 12);
  EXPECT_EQ(tale.Active(), "sofa");
  EXPECT_EQ(tale.Get("rug").GetCurrentTask().GetPlayerChoice(), 2u);
  EXPECT_FALSE(tale.quests->task_context.StartTask(tale.Get("rug"))) << "it is paid for once";

  tale.inventory.SetTotalAmount(EnumStock::M3_STAR, 0);
  tale.TakeEvents();
  tale.in_game_events.Fire(EnumInGameEvent::DecorSelected, 1, 11);
  EXPECT_EQ(tale.TakeEvents(), "") << "what can't be paid is not done";
}

TEST(QuestSystem, TellsWhyATaskDoesNotStart) {
  Tale tale({"1 entry a*3>2:9 | 9 end"});
  tale.Start();
  QuestPendingTaskEnvironment& context = tale.quests->task_context;
  std::vector<TaskStatus> heard;
  context.OnUpdate.Add([&](TaskStatus status, QuestTask&, Quest* quest) {
    heard.push_back(status);
    if (status == TaskStatus::Started) context.StartTask(*quest);
  });
  EXPECT_TRUE(context.StartTask(tale.Get("a")));
  context.CheckAssets = [](const QuestTask&, const Quest&) { return false; };
  EXPECT_FALSE(context.StartTask(tale.Get("a")));
  tale.inventory.SetTotalAmount(EnumStock::M3_STAR, 0);
  EXPECT_FALSE(context.StartTask(tale.Get("a")));
  EXPECT_EQ(heard, (std::vector{TaskStatus::Started, TaskStatus::NotStartedBusy, TaskStatus::Completed,
                                TaskStatus::NotStartedAssetsMissing, TaskStatus::NotStartedNoResources}));
  EXPECT_EQ(tale.Get("a").GetCompleteTasksCount(), 1);

  tale.configs.Get<ProtoQuest>("@quest/a").tasks[1].cost[0].proto_id = 0;  // an update has removed what it costs
  EXPECT_TRUE(tale.quests->CanSpendCompletionCost(tale.Get("a").GetCurrentTask()));
  tale.configs.Get<ProtoQuest>("@quest/a").tasks[1].action.kind = EnumQuestActionKind(99);  // of a later version
  EXPECT_EQ(tale.Get("a").GetCurrentTask().GetAction().complete, EnumInGameEvent::None);
}

TEST(QuestSystem, RewindsForFreeAndUnheard) {
  Tale tale({"1 entry a*2>2,3 | 2 b>4 | 3 c>4 | 4 junction d>9 | 9 end"});
  tale.configs.Get<ProtoQuest>("@quest/b").tasks[0].cost = {IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), 5)};
  tale.Start();
  tale.TakeEvents();
  EXPECT_EQ(tale.quests->RewindPackToNode(Tale::ChapterId(0), 4, false, 0).size(), 4u);
  EXPECT_EQ(tale.Active(), "d a");
  EXPECT_EQ(tale.Get("a").GetCompleteTasksCount(), 1) << "both ways lead through its first task alone";
  EXPECT_EQ(tale.TakeEvents(), "");
  EXPECT_EQ(tale.inventory.GetTotalAmount(EnumStock::M3_STAR), 100);

  EXPECT_THROW(tale.quests->RewindPackToNode(0, 77, false, 0), Error);
  tale.quests->RewindPackToNode(0, 1, false, 0);
  tale.Do("a");
  EXPECT_EQ(tale.inventory.GetTotalAmount(EnumStock::M3_STAR), 99);
}

TEST(QuestSystem, FitsASaveToAChangedChapter) {
  Tale before({"1 entry a>2 | 2 b*3>2:9 | 9 end"});
  before.Start();
  before.Do("a");
  before.Do("b");
  const struct {
    const char *what, *chapter, *active;
  } cases[] = {
      {"the same", "1 entry a>2 | 2 b*3>2:9 | 9 end", "b"},
      {"more tasks", "1 entry a>2 | 2 b*5>4:9 | 9 end", "b"},
      {"a new branch", "1 entry a>2,3 | 2 b*3>2:9 | 3 new>9 | 9 end", "b new"},
      {"a quest before the player's place", "1 entry a>3 | 3 new>2 | 2 b*3>2:9 | 9 end", "b"},
      {"the player's quest is gone", "1 entry a>3 | 3 cut>4 | 4 other>9 | 9 end", "other"},
      {"it is gone, and the one before has grown", "1 entry a*2>1:4 | 4 other>9 | 9 end", "other"},
      {"its entry is of another kind", "1 a>2 | 2 b*3>2:9 | 9 end", "b"},
  };
  for (const auto& [what, chapter, active] : cases) {
    Tale after({chapter});
    after.Start(before.Saved());
    EXPECT_EQ(after.Active(), active) << what;
    if (const Quest* b = after.quests->GetById(Tale::QuestId("b"))) {
      EXPECT_EQ(b->GetCurrentTaskIdx(), 1) << what;
      EXPECT_EQ(b->tasks.size(), b->conf->tasks.size()) << what;
    }
  }
}

TEST(QuestSystem, MendsChaptersThatContradictTheirQuests) {
  const std::vector<std::string> chapters{"1 entry a>9 | 9 end", "1 entry b>9 | 9 end"};
  Tale played(chapters);
  played.Start();
  played.Do("a");
  DataGame save = played.Saved();
  save.quests[0].state = std::uint32_t(EnumQuestState::Active);
  const struct {
    EnumQuestState first, second;
    const char* diagnostic;
    EnumQuestState a;
  } cases[] = {
      {EnumQuestState::Complete, EnumQuestState::Active, "Force-complete quest @quest/a (Active)",
       EnumQuestState::Complete},
      {EnumQuestState::Active, EnumQuestState::Suspended, "Activating newer pack!", EnumQuestState::Suspended},
      {EnumQuestState::Active, EnumQuestState::Active, "", EnumQuestState::Suspended},
  };
  for (const auto& [first, second, diagnostic, a] : cases) {
    save.quest_packs[0].state = std::uint32_t(first);
    save.quest_packs[1].state = std::uint32_t(second);
    save.quest_tasks[0].progress = 0;
    Tale tale(chapters);
    tale.Start(save);
    EXPECT_EQ(tale.Active(), "b");
    EXPECT_EQ(tale.story->current_chapter_id, Tale::ChapterId(1));
    EXPECT_EQ(tale.Get("a").state, a);
    EXPECT_NE(tale.diagnostics.find(diagnostic), std::string::npos) << tale.diagnostics;
  }
}

TEST(QuestSystem, KeepsAFinishedStoryFinishedWhenAnOldQuestIsActiveAgain) {
  const std::vector<std::string> chapters{"1 entry a>9 | 9 end", "1 entry b>9 | 9 end"};
  Tale tale(chapters);
  tale.Start();
  tale.Do("a");
  tale.Do("b");
  DataGame save = tale.Saved();
  save.quests[0].state = std::uint32_t(EnumQuestState::Active);

  Tale loaded(chapters);
  loaded.Start(save);
  EXPECT_TRUE(loaded.Get("a").IsComplete()) << loaded.diagnostics;
  EXPECT_EQ(loaded.diagnostics.find("Activating newer pack!"), std::string::npos);
  EXPECT_EQ(loaded.quests->GetCurrentPack()->id(), Tale::ChapterId(1));
}

TEST(QuestSystem, StillOwesTheLastChestOfAChapterThatAnUpdateHasShortened) {
  Tale before({"1 entry a*5>4:2 | 2 b>9 | 9 end"});
  before.Start();
  for (int task = 0; task < 5; ++task) before.Do("a");
  before.quests->MarkPackProgressAsSeen(*before.quests->GetCurrentPack());
  Tale after({"1 entry a>2 | 2 b>9 | 9 end"});
  after.Start(before.Saved());
  EXPECT_FALSE(after.quests->GetCurrentPack()->rewards->HasPendingRewards());
  after.Do("b");
  EXPECT_TRUE(after.quests->GetCurrentPack()->rewards->HasPendingRewards());

  Tale ended({"1 entry a>9 | 9 end"});
  ended.Start(before.Saved());
  EXPECT_TRUE(ended.quests->GetCurrentPack()->rewards->HasPendingRewards());
}

TEST(QuestSystem, OwesAChapterThatOnlyPlaysCutscenesItsChest) {
  Tale tale({"1 entry>9 | 9 end", "1 entry a>9 | 9 end"});
  tale.Start();
  QuestPack& pack = *tale.quests->GetPackById(Tale::ChapterId(0));
  pack.is_paying_out = true;
  EXPECT_TRUE(pack.rewards->HasPendingRewards());
}

TEST(QuestSystem, DoesNotOfferTheChestsOfAFinishedChapterAgain) {
  Tale tale({"1 entry a>9 | 9 end", "1 entry b>9 | 9 end"});
  tale.Start();
  QuestPack& first = *tale.quests->GetCurrentPack();
  tale.Do("a");
  ASSERT_TRUE(first.rewards->HasPendingRewards());
  first.rewards->CheckPendingRewards(1);
  tale.quests->MarkPackProgressAsSeen(first);
  EXPECT_FALSE(first.rewards->HasPendingRewards());
}

}  // namespace
}  // namespace game

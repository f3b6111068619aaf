/*
 * Plays tiny stories written as text and checks which quest is active, which cutscenes wait and
 * what outlives a save. A Tale is built from one text per chapter; Start begins or loads, Do
 * finishes a quest's next task, and Saved gives the save for a second Tale, often with other
 * chapters. In 1 entry b*3>2:9, node 1 has quest b with three tasks and leads to node 9 after task
 * 2, counted from 0. A scene's number is its node times 100, plus 0 for the opening or the
 * consequence's place counted from 1.
 */
#include "world/story/story.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "save/version_upgrades.h"
#include "testing/game/tale.h"
#include "world/story/story_manager.h"
#include "world/story/story_migration.h"

namespace game {
namespace {

// The cutscenes that wait, with the quests that each announces.
std::string ScheduleOf(Tale& tale) {
  std::string text;
  for (const StoryManager::StoryEvent& event : tale.story->manager->GetSchedule()) {
    const CutscenePlaybackSpec spec = tale.story->manager->GetCutsceneSpec(event);
    text += event.kind == EnumStoryEvent::GrantChapterRewards ? "reward" : std::to_string(spec.scene_id);
    // The first seven characters of a quest's string id are a prefix, so scene 100 that announces
    // quest a gives "100a". A scene that announces nothing leaves its bare number.
    for (const std::uint32_t id : spec.mentioned_quest_ids) text += tale.configs.StrID(id).substr(7);
    text += " ";
  }
  return text;
}

// Gives the same id to the rows from first on and to the story's current chapter. From 0 on, rows
// of different chapters share it, so the id can no longer tell them apart.
void RenameChaptersFrom(std::size_t first, DataGame& save) {
  for (std::size_t i = first; i < save.quest_packs.size(); ++i) save.quest_packs[i].proto_id = 77;
  save.stories[0].chapter_proto_id = 77;
}

TEST(Story, GoesFromChapterToChapterAndOnToOneThatIsAddedLater) {
  std::vector<std::string> chapters{"1 entry a>9 | 9 end", "1 entry b>9 | 9 end"};
  Tale tale(chapters);
  tale.Start();
  EXPECT_FALSE(tale.story->previous_chapter());
  tale.Do("a");
  EXPECT_FALSE(tale.story->IsComplete());
  tale.Do("b");
  EXPECT_TRUE(tale.story->IsComplete());

  DataGame save = tale.Saved();
  std::ranges::reverse(save.quest_packs);  // a game that comes from the servers has its rows by their ids
  tale.story->Load(save);
  EXPECT_EQ(tale.quests->GetCurrentPack()->id(), Tale::ChapterId(1));

  chapters.push_back("1 entry c>9 | 9 end");
  Tale longer(chapters);
  // The save was made when the story was complete. With a third chapter in the records it has to
  // go on at c, not stay finished.
  longer.Start(save);
  EXPECT_EQ(longer.Active(), "c");
  EXPECT_EQ(longer.story->GetCurrentChapterRef().section_index, 1);
  EXPECT_EQ(longer.story->previous_chapter()->id, Tale::ChapterId(1));
}

TEST(Story, BeginsAnewWhenItsFirstLessonWasCutOff) {
  // The lesson is unfinished in the first and third cases, and 3 and 17 levels lie on both sides
  // of the ten in begins_anew. So the first case alone starts over at a.
  for (const auto& [is_learned, levels] : {std::pair{false, 3u}, {true, 3u}, {false, 17u}}) {
    Tale tale({"1 entry a>2 | 2 b>9 | 9 end"});
    // Index 1 is the node of b, where the player stands once a is done.
    ConfQuestStoryNode& node = tale.configs.Get<ProtoStoryChapter>("@story/0").nodes[1];
    node.replay_intro_until_tutorial_complete = true;
    node.force_tutorial_id = 5;
    tale.Start();
    tale.Do("a");
    DataGame save = tale.Saved();
    save.tutorials.emplace_back().proto_id = 5;
    save.tutorials[0].state =
        decltype(DataTutorial::state)(is_learned ? EnumTutorialState::Complete : EnumTutorialState{});

    save.levels.emplace_back().current_level_index = levels;

    // The story changes the very save it is given: the last check reads the tutorial rows from it,
    // which are gone after a new beginning and kept otherwise. HasStarted must hold in both
    // outcomes, before the chapter is started.
    tale.story->Load(save);
    EXPECT_TRUE(tale.story->HasStarted());
    tale.story->AutoStartChapter();
    const bool begins_anew = !is_learned && levels < 10;
    EXPECT_EQ(tale.Active(), begins_anew ? "a" : "b");
    EXPECT_EQ(save.tutorials.empty(), begins_anew);
  }
}

TEST(Story, BeginsNotAnewForALessonOfALaterChapter) {
  Tale tale({"1 entry a>9 | 9 end", "1 entry b>2 | 2 c>9 | 9 end"});
  // The same marks as in the test before, but on a node of the second chapter. The lesson is not
  // in the save as learned, and still c stays active.
  ConfQuestStoryNode& node = tale.configs.Get<ProtoStoryChapter>("@story/1").nodes[1];
  node.replay_intro_until_tutorial_complete = true;
  node.force_tutorial_id = 5;
  tale.Start();
  for (const char* name : {"a", "b"}) tale.Do(name);
  tale.Start(tale.Saved());
  EXPECT_EQ(tale.Active(), "c");
}

// The player is at the second of three tasks of "b", and pays for nothing twice.
TEST(Story, GoesOnWhereItWasWhenItsRecordsOrTheSaveHaveChanged) {
  using Change = void (*)(DataGame&);
  const std::vector<std::string> same{"1 entry a>9 | 9 end", "1 entry b*3>2:9 | 9 end", "1 entry c>9 | 9 end"};
  const struct {
    const char* what;
    Change change;
    std::vector<std::string> chapters;
    // Most cases leave this out, as b should stay active. An empty text means that no quest is
    // active.
    const char* active = "b";
  } cases[] = {
      {"the chapter has another id", [](DataGame& save) { RenameChaptersFrom(1, save); }, same},
      {"all chapters have", [](DataGame& save) { RenameChaptersFrom(0, save); }, same},
      {"the save lacks its stories", [](DataGame& save) { save.stories.clear(); }, same},
      {"it lacks its chapters", [](DataGame& save) { save.quest_packs.clear(); }, same},
      {"it has a quest without an id", [](DataGame& save) { save.quests.emplace_back(); }, same},
      {"its place is impossible", [](DataGame& save) { save.quests[1].current_task = -1; }, same},
      {"the chapter is gone", [](DataGame&) {}, {"1 entry a>9 | 9 end"}, ""},
      {"the quest has moved on", [](DataGame&) {}, {"1 entry a>9 | 9 end", "1 entry c>9 | 9 end", same[1]}, "c"},
      {"both quests have", [](DataGame&) {}, {"1 entry c>9 | 9 end", "1 entry a>2 | 2 b*3>2:9 | 9 end"}, "b"},
      {"what was left of it is gone", [](DataGame&) {}, {same[0], "1 entry b*1>2 | 2 c>9 | 9 end"}, "c"},
  };
  for (const auto& [what, change, chapters, active] : cases) {
    Tale before(same);
    before.Start();
    for (const char* name : {"a", "b"}) before.Do(name);
    DataGame save = before.Saved();
    change(save);
    Tale after(chapters);
    after.Start(save);
    EXPECT_EQ(after.Active(), active) << what;
    // Doing c first lets the case with b moved behind it reach the check of the task index as
    // well.
    if (after.Active() == "c") after.Do("c");
    if (after.Active() == "b") EXPECT_EQ(after.Get("b").GetCurrentTaskIdx(), 1) << what;
  }
}

TEST(Story, PassesOverAFinishedChapterThatAnUpdatePutsBehindThePlayers) {
  const std::string a = "1 entry a>9 | 9 end", b = "1 entry b>9 | 9 end", c = "1 entry c>9 | 9 end";
  Tale before({a, b, c});
  before.Start();
  for (const char* name : {"a", "b"}) before.Do(name);
  DataGame save = before.Saved();
  // Swaps the ids of the second and third chapters, to match the order a, c, b below: b is
  // finished under the last id, and c is under way under the middle one.
  save.quest_packs[1].proto_id = Tale::ChapterId(2);
  save.quest_packs[2].proto_id = save.stories[0].chapter_proto_id = Tale::ChapterId(1);
  save.story_events.clear();
  Tale after({a, c, b});
  after.Start(save);
  after.Do("c");
  EXPECT_TRUE(after.story->IsComplete());
  // All three chapters use nodes 1 and 9, so a replay of b's chapter would show as the same
  // numbers a second time. What is left is c's closing scene, the end's scene and one reward.
  EXPECT_EQ(ScheduleOf(after), "101 900 reward ") << "no scene of the chapter before comes again";
}

TEST(Story, IsNotHeldUpByANewBranchIntoAJunctionThatWasReached) {
  Tale before({"1 entry a>2 | 2 junction b>3 | 3 c>9 | 9 end"});
  before.Start();
  before.Do("a");
  // Node 4 now leads into junction 2 too, but its quest is not done. As b was already open in the
  // save, finishing it must still lead to c.
  Tale after({"1 entry a>2,4 | 4 new>2 | 2 junction b>3 | 3 c>9 | 9 end"});
  after.Start(before.Saved());
  after.Do("b");
  EXPECT_EQ(after.Active(), "c");
}

TEST(StoryManager, SchedulesCutscenesInTheOrderOfTheStoryAndKeepsThemInTheSave) {
  const std::vector<std::string> chapters{"1 entry a>0/7:2>0/8:3 | 2 b>9 | 3 c>9 | 9 end", "4 entry d>9 | 9 end"};
  Tale tale(chapters);
  tale.Start();
  // Choice 8 takes the second consequence to node 3, so the closing scene is 102 and it announces
  // c, as does the opening 300. Nothing of b is scheduled.
  tale.Do("a", 8);
  EXPECT_EQ(ScheduleOf(tale), "100a 102c 300c ");

  DataGame save = tale.Saved();
  // Three copies of the event of scene 102 that loading must drop: a plain duplicate, one with a
  // node that the chapter lacks, and one of a different story.
  save.story_events.push_back(save.story_events[1]);
  save.story_events.emplace_back(save.story_events[1]).node_id = 77;
  save.story_events.emplace_back(save.story_events[1]).story_proto_id = 1;
  Tale again(chapters);
  again.Start(save);
  EXPECT_EQ(ScheduleOf(again), "100a 102c 300c ") << "twice the same, an obsolete one, and one of another story";

  Tale short_one({"1 entry a>9 | 9 end", chapters[1]});
  short_one.Start();
  short_one.Do("a");
  // Scene 101 announces nothing because it leads to the chapter's end. The reward comes after the
  // end's scene and before the next chapter opens with 400.
  EXPECT_EQ(ScheduleOf(short_one), "100a 101 900 reward 400d ");
}

TEST(StoryManager, StillPaysForAChapterThatAnUpdateHasEnded) {
  const std::string next = "4 entry d>9 | 9 end";
  Tale before({"1 entry a>2 | 2 b>9 | 9 end", next});
  before.Start();
  before.Do("a");
  DataGame save = before.Saved();
  // Keeps just the opening of a, so that what follows it in the next check comes from loading.
  save.story_events.resize(1);
  Tale after({"1 entry a>9 | 9 end", next});
  after.Start(save);
  // The shorter chapter is over once a is done. Its reward and the next chapter are scheduled, but
  // neither 101 nor 900.
  EXPECT_EQ(ScheduleOf(after), "100a reward 400d ");
  DataGame renumbered = after.Saved();
  // Event 1 is the reward. Unlike a cutscene with an unknown node, it has to survive.
  renumbered.story_events[1].node_id = 77;  // the chapter's end has another number now
  after.Start(renumbered);
  EXPECT_EQ(ScheduleOf(after), "100a reward 400d ");
  after.story->manager->ClearSchedule();
  Tale later({"1 entry a>9 | 9 end", next});
  later.Start(after.Saved());
  EXPECT_EQ(ScheduleOf(later), "") << "only once";
}

TEST(StoryManager, AnnouncesAQuestThatGoesOnAlsoWhenItsCutsceneHadToWait) {
  Tale tale({"1 entry a*2>9>1:9 | 9 end"});
  // Without targets the first consequence opens no other node, so a goes on to its second task and
  // scene 101 announces a again.
  tale.configs.Get<ProtoStoryChapter>("@story/0").nodes[0].consequences[0].leads_to_node_ids.clear();
  tale.Start();
  tale.Do("a");
  EXPECT_EQ(ScheduleOf(tale), "100a 101a ");
}

TEST(StoryMigration, AppliesWhatWasPlayedInItsOrder) {
  Tale tale(
      {"1 entry a*2>0:8>1:9 | 9 end", "2 entry>3,5 | 3 b>4 | 4 c>6 | 5 d>6 | 6 junction e>9 | 9 end", "7 entry f"});
  tale.Start();
  for (const char* name : {"a", "a", "b", "c"}) tale.Do(name);
  std::vector<std::uint32_t> applied;
  StoryMigrationAllNodes migration(*tale.story, std::make_unique<RunUpgrade>(),
                                   [&](std::uint32_t id) { applied.push_back(id); });
  EXPECT_TRUE(migration.ApplyIfNeeded());
  // Each quest gives its opening, then a closing scene for each task done. The branch of b and c
  // comes in full before 500, the opening of d, which is still open. Junction 6 waits for d, so
  // neither 600 nor anything of f appears.
  EXPECT_EQ(applied, (std::vector<std::uint32_t>{100, 101, 102, 900, 200, 201, 300, 301, 400, 401, 500}));
}

TEST(StoryMigration, AppliesNothingOfTheWaysThatWereNotChosen) {
  for (const auto& [choice, quest, scenes] :
       {std::tuple{7, "b", std::vector<std::uint32_t>{100, 101, 200, 201, 400}}, {8, "c", {100, 102, 300, 301, 400}}}) {
    Tale tale({"1 entry a>0/7:2>0/8:3 | 2 b>4 | 3 c>4 | 4 d>9 | 9 end"});
    tale.Start();
    tale.Do("a", std::uint32_t(choice));
    tale.Do(quest);
    std::vector<std::uint32_t> applied;
    StoryMigrationAllNodes(*tale.story, std::make_unique<RunUpgrade>(), [&](std::uint32_t id) {
      applied.push_back(id);
    }).Apply();
    EXPECT_EQ(applied, scenes);
  }
}

TEST(StoryMigration, PutsAChapterThatIsAddedLaterWhereItBelongs) {
  Tale tale({"1 entry a>9 | 9 end", "2 entry b>9 | 9 end", "3 entry c>9 | 9 end"});
  tale.Start();
  for (const char* name : {"a", "b", "c"}) tale.Do(name);
  DataGame save = tale.Saved();
  // Takes out the middle chapter's row, as if that chapter had been added after the player had
  // finished the others. It must come back without becoming the current one.
  save.quest_packs.erase(save.quest_packs.begin() + 1);
  tale.story->Load(save);
  StoryMigrationAllNodes(*tale.story, std::make_unique<RunUpgrade>(), [](std::uint32_t) {}).Apply();
  EXPECT_TRUE(tale.quests->GetPackById(Tale::ChapterId(1)));
  EXPECT_EQ(tale.quests->GetCurrentPack()->id(), Tale::ChapterId(2));
}

}  // namespace
}  // namespace game

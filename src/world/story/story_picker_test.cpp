/*
 * Plays a story picker through successive runs of the game, with nothing but a save passed between
 * them. AddTwoStories builds the content, and StoriesRun starts a run: it creates the stories,
 * loads the save, sets up the levels of the picked story and starts its chapter. The tests compare
 * what a later run picks or saves with what went in before.
 */
#include "world/story/story_picker.h"

#include <gtest/gtest.h>

#include "common/in_game_events.h"
#include "progression/inventory/inventory.h"
#include "records/analytics/ab_tests.h"
#include "records/progression/story_extras.h"
#include "records/save/state.h"
#include "testing/board/test_levels.h"
#include "world/quests/quest_system.h"
#include "world/story/story.h"

namespace game {
namespace {

// Stories "a" and "b" in a test of two groups, each with levels of its own.
void AddTwoStories(ProtoLevelSequence& levels, ConfigBundle& bundle) {
  ConfABTestStory test;
  for (const std::string name : {"a", "b"}) {
    ProtoLevelSequence sequence = levels;
    // An id is read only after its record was added, so the records go from the bottom up: levels,
    // spec, chapter, story, then the test and the picker.
    bundle.Add("@levels/" + name, sequence);
    ProtoM3LevelsSpec spec;
    spec.main_sequence = sequence.id;
    bundle.Add("@spec/" + name, spec);
    ProtoStoryChapter chapter;
    chapter.nodes.resize(2);
    chapter.nodes[0].role = EnumQuestStoryNodeRole::EntryPoint;
    chapter.nodes[1].id = 1;
    chapter.nodes[1].role = EnumQuestStoryNodeRole::Terminal;
    bundle.Add("@chapter/" + name, chapter);
    ProtoStory story;
    story.m3_spec = spec.id;
    story.sections.emplace_back().chapters = {chapter.id};
    bundle.Add("@story/" + name, story);
    test.stories.push_back(story.id);
  }
  bundle.Add("@ab_tests/story", test);
  ConfStoryPicker picker;
  picker.default_story = test.stories[0];
  picker.ab_test = test.id;
  bundle.Add("@story/picker", picker);
}

// StoriesRun is a run of the game, as far as stories and levels go.
struct StoriesRun {
  StoriesRun(std::int32_t group, DataGame save, bool test_is_over = false) : picker_id(PickerId(test_is_over)) {
    world.groups.group = group;
    picker.CreateStories([this](const ProtoStory& proto) {
      auto story = std::make_unique<Story>(world.configs, proto);
      story->Setup(std::make_unique<QuestSystem>(events, inventory, world.configs), nullptr, nullptr, &levels);
      return story;
    });
    // Load has to come before the picks below, since a story that was already begun goes before
    // that of the group.
    picker.Load(save);
    picker.PickMainStory().SetupLevels();
    picker.PickMainStory().AutoStartChapter();
  }
  ~StoriesRun() { picker.DisposeStories(); }

  std::uint32_t PickerId(bool test_is_over) {
    // This runs while picker_id is initialized, which is declared after world and before picker,
    // so the test is switched off before the picker is built.
    auto& conf = world.configs.Get<ConfStoryPicker>("@story/picker");
    if (test_is_over) conf.ab_test = 0;
    return conf.id;
  }

  TestLevels world{5, AddTwoStories};
  LevelSequenceManager levels{world.configs, [] { return 0u; }, world.groups, world.remote};
  InGameEvents events;
  Inventory inventory;
  const std::uint32_t picker_id;
  StoryPicker picker{world.configs, picker_id, world.groups};
};

TEST(StoryPicker, KeepsThePlayerInTheStoryOnceBegunAndAtItsLevel) {
  // Groups -1 and 2 have no story of their own among the two, so they get the default, "a".
  for (const auto& [group, name] : {std::pair<int, std::string>{-1, "a"}, {0, "a"}, {1, "b"}, {2, "a"}}) {
    DataGame save;
    {
      StoriesRun first(group, {});
      first.levels.GetMainSequence()->SetCurrentLevelIndex(3);
      first.picker.Save(save);
    }
    for (const bool test_is_over : {false, true}) {
      // While the test runs, the later group's story is the other one, so only the save can
      // explain the pick.
      StoriesRun later(group == 1 ? 0 : 1, save, test_is_over);
      EXPECT_EQ(later.picker.PickMainStory().story_proto->strid, "@story/" + name);
      EXPECT_EQ(later.levels.GetMainSequence()->conf->strid, "@levels/" + name);
      EXPECT_EQ(later.levels.GetCurrentLevelNumber(), 4u) << name;
    }
  }
}

TEST(StoryPicker, KeepsWhatWasDoneInChaptersThatAReleaseHasTakenAway) {
  DataGame save, later;
  save.quest_packs.emplace_back().proto_id = 77;
  save.quests.emplace_back().proto_id = 78;
  save.quest_tasks.emplace_back().quest_id = 78;
  StoriesRun(0, save).picker.Save(later);
  // The unknown rows are looked for at the back, behind whatever the story itself has saved.
  EXPECT_EQ(later.quest_packs.back().proto_id, 77u);
  EXPECT_EQ(later.quests.back().proto_id, 78u);
  EXPECT_EQ(later.quest_tasks.back().quest_id, 78u);
}

}  // namespace
}  // namespace game

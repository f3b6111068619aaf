#include <gmock/gmock.h>

#include <map>

#include "records/progression/stories.h"
#include "records/progression/story_extras.h"
#include "save/config_bundle.h"
#include "save/content_rules/rules.h"

namespace game {
namespace {

using Ways = std::map<std::uint32_t, std::vector<std::uint32_t>>;

// MistakesOf gives what is wrong with a story of one chapter, which begins at node 1 and ends at node 9.
std::string MistakesOf(const Ways& ways, ConfStoryChapterRewards rewards = {}) {
  ConfigBundle bundle;
  ProtoStoryChapter chapter;
  for (const auto& [id, next] : ways) {
    ConfQuestStoryNode& node = chapter.nodes.emplace_back();
    node.id = id;
    node.role = id == 1   ? EnumQuestStoryNodeRole::EntryPoint
                : id == 9 ? EnumQuestStoryNodeRole::Terminal
                          : EnumQuestStoryNodeRole::Regular;
    node.consequences.emplace_back().leads_to_node_ids = next;
  }
  bundle.Add("@chapter", chapter);
  bundle.Add("@rewards", rewards);
  ProtoStory story;
  story.sections.emplace_back().chapters = {chapter.id};
  bundle.Add("@story", story);
  Configs content;
  content.Load(std::make_unique<MemoryStream>(bundle.Write(1)));
  std::string mistakes;
  CheckStory(content,
             [&](const ConfBase& record, const std::string& what) { mistakes += record.strid + " " + what + "; "; });
  return mistakes;
}

TEST(StoryRules, RefuseChaptersThatCantBeFinished) {
  EXPECT_EQ(MistakesOf({{1, {2, 3}}, {2, {4}}, {3, {4}}, {4, {9}}, {9, {}}}), "");
  EXPECT_EQ(MistakesOf({{1, {2}}, {2, {3, 9}}, {3, {2}}, {9, {}}}), "@chapter leads in a circle through its node 2; ");
  EXPECT_EQ(MistakesOf({{1, {2, 9}}, {2, {}}, {9, {}}}), "@chapter has no way on from its node 2; ");
  EXPECT_EQ(MistakesOf({{1, {9}}, {2, {9}}, {9, {}}}), "@chapter has no way to its node 2; ");
}

TEST(StoryRules, RefuseChestsThatTheProgressBarCantReachInTheirOrder) {
  const auto mistakes_of = [](const std::vector<std::pair<std::int32_t, float>>& places) {
    ConfStoryChapterRewards rewards;
    for (const auto& [tasks, place] : places) {
      ConfStoryChapterMilestone& milestone = rewards.milestones.emplace_back();
      milestone.complete_tasks = tasks;
      milestone.ui_progress = place;
    }
    return MistakesOf({{1, {9}}, {9, {}}}, rewards);
  };
  EXPECT_EQ(mistakes_of({{3, 0}, {0, 0.5f}, {8, 0.8f}}), "");
  EXPECT_EQ(mistakes_of({{0, 0}}), "@rewards needs complete_tasks or ui_progress for each milestone; ");
  for (const auto& places : {std::vector<std::pair<std::int32_t, float>>{{8, 0}, {4, 0}}, {{0, 0.5f}, {0, 0.5f}}})
    EXPECT_EQ(mistakes_of(places), "@rewards has a milestone that doesn't come after the one before it; ");
}

}  // namespace
}  // namespace game

#include "world/quests/quest_reward_milestones.h"

#include <gtest/gtest.h>

namespace game {
namespace {

struct ChapterProgress {
  std::int32_t complete = 0, seen = 0;
  bool starts_with_fake_quest = false;
  std::string granted;
};

// A chapter of twenty tasks. Each milestone gives the item of its number, the chapter's end the item 9.
class TwentyTasks final : public QuestRewardMilestones::IAdapter {
 public:
  explicit TwentyTasks(ChapterProgress& progress) : progress(progress) {}
  std::int32_t GetCurrentlyCompleteTasksCount() const override { return progress.complete; }
  std::int32_t GetTotalTasksCount() const override { return 20; }
  std::int32_t GetLastSeenTasksCount() const override { return progress.seen; }
  bool StartsWithFakeQuest() const override { return progress.starts_with_fake_quest; }
  void SetLastSeenTasksCount(std::int32_t count) override { progress.seen = count; }
  void GrantReward(const std::vector<ItemAmount>& items, bool is_final) override {
    progress.granted += std::to_string(items.at(0).proto_id) + (is_final ? "!" : "");
  }

 private:
  ChapterProgress& progress;
};

QuestRewardMilestones BarWith(ChapterProgress& progress, std::vector<std::pair<int, float>> tasks_and_places) {
  ConfStoryChapterRewards conf;
  conf.complete.emplace_back().proto_id = 9;
  for (const auto& [tasks, place] : tasks_and_places) {
    ConfStoryChapterMilestone& milestone = conf.milestones.emplace_back();
    milestone.complete_tasks = tasks;
    milestone.ui_progress = place;
    milestone.rewards.emplace_back().proto_id = std::uint32_t(conf.milestones.size());
  }
  return {conf, std::make_unique<TwentyTasks>(progress)};
}

TEST(QuestRewardMilestones, PlacesEachByWhatItSays) {
  ChapterProgress progress;
  const auto bar = BarWith(progress, {{5, 0}, {0, 0.5f}, {12, 0.8f}, {16, 0}});
  EXPECT_FLOAT_EQ(bar.GetMilestoneAt(1).ui_progress, 0.25f);
  EXPECT_EQ(bar.GetMilestoneAt(2).complete_tasks, 10);
  EXPECT_FLOAT_EQ(bar.GetMilestoneAt(4).ui_progress, 0.9f);
  for (const auto& [tasks, place] : {std::pair{0, 0.0f}, {1, 0.05f}, {11, 0.65f}, {20, 1.0f}, {25, 1.0f}})
    EXPECT_FLOAT_EQ(bar.GetProgressForTasksCount(tasks), place) << tasks;
  progress.starts_with_fake_quest = true;
  EXPECT_EQ(bar.GetProgressForTasksCount(1), 0);
  EXPECT_FLOAT_EQ(bar.GetProgressForTasksCount(3), 0.125f);
}

TEST(QuestRewardMilestones, GrantsEachOnceAndInOrder) {
  ChapterProgress progress{.complete = 7, .seen = 3, .granted = ""};
  auto bar = BarWith(progress, {{5, 0}, {6, 0}, {20, 0}});
  for (const char* granted : {"1", "12", "12"}) {
    bar.CheckPendingRewards(1);
    EXPECT_EQ(progress.granted, granted);
  }
  EXPECT_FALSE(bar.HasPendingRewards());
  EXPECT_TRUE(bar.HasNewProgress());
  progress.complete = 20;
  for (const char* granted : {"123", "1239!"}) {
    bar.CheckPendingRewards(1);
    EXPECT_EQ(progress.granted, granted) << "a chest on the last task does not hide the chapter's reward";
  }
}

}  // namespace
}  // namespace game
